/*
 * Collects the facts about the machine that analytics sends, and hashes some of them for use in a
 * new client id. The list is built afresh at each call through three helpers, which turn texts,
 * numbers and yes-or-no facts into the same triple of action, label and value. The graphics card
 * is asked only while graphics are running, so both the list and the hash depend on when they are
 * called.
 */
using System.Globalization;
using System.Runtime.InteropServices;

namespace Veltis.Core;

/// <summary>What analytics is told of the machine. What a desktop can't tell is 0 or "n/a".</summary>
internal static class DeviceFacts
{
    private const string Unknown = "n/a";

    /// <summary>OpenGL 3.3 is the least that the program runs on, and all that it uses.</summary>
    private const int ShaderLevel = 35, RenderTargets = 8;

    public static string Model => $"{RuntimeInformation.RuntimeIdentifier} desktop";

    public static string OperatingSystem => RuntimeInformation.OSDescription;

    /// <summary>In English. A system that names none, as one without LANG, has the nameless culture.</summary>
    public static string SystemLanguage => CultureInfo.GetCultures(CultureTypes.NeutralCultures)
        .FirstOrDefault(culture => culture.Name != "" && culture.Name == Host.Desktop.Language.Split('-')[0])?.EnglishName ?? "Unknown";

    private static string Processor => RuntimeInformation.OSArchitecture.ToString();

    /// <summary>
    /// Null while graphics are not running: the card's texts then become "n/a", its texture size 0,
    /// and its two hashes 0.
    /// </summary>
    private static GlDevice? Card => Graphics.IsRunning ? Graphics.Device : null;

    /// <summary>
    /// XOR joins four hashes, each built letter by letter: "ab" gives 97 * 31 + 98 = 3105. A null
    /// text hashes to 0 and so changes nothing.
    /// </summary>
    public static uint Hash() => Hash(Card?.Name) ^ Hash(Card?.Version) ^ Hash(OperatingSystem) ^ Hash(Processor);

    public static (string Action, string Label, int Value)[] All() =>
    [
        Worded("ScreenResolution", Host.Desktop.Resolution is var (width, height) ? $"{width}x{height}" : Unknown),
        Worded("ViewportSize", $"{Screen.Width}x{Screen.Height}"),
        Number("ScreenDPI", (int)Screen.Dpi),
        Worded("operatingSystem", OperatingSystem),
        Worded("processorType", Processor),
        Number("processorCount", Environment.ProcessorCount),
        Number("systemMemorySize", Host.Desktop.MemoryMegabytes, step: 128),
        Number("graphicsMemorySize", 0, step: 16),
        Worded("graphicsDeviceName", Card?.Name),
        Worded("graphicsDeviceVendor", Card?.Vendor),
        Number("graphicsDeviceID", 0),
        Number("graphicsDeviceVendorID", 0),
        Worded("graphicsDeviceVersion", Card?.Version),
        Number("graphicsShaderLevel", ShaderLevel),
        Truth("graphicsMultiThreaded", false),
        Worded("deviceType", "Desktop"),
        Number("maxTextureSize", Card?.LargestTexture ?? 0, step: 512),
        Truth("supports3DTextures", true),
        Truth("supportsComputeShaders", false),
        Truth("supportsInstancing", true),
        Worded("npotSupport", "Full"),
        Truth("supportsShadows", true),
        Truth("supportsRenderTextures", true),
        Number("supportedRenderTargetCount", RenderTargets),
        Worded("deviceModel", Model),
        Truth("supportsAccelerometer", false),
        Truth("supportsGyroscope", false),
        Truth("supportsLocationService", false),
        Truth("supportsVibration", false),
        Truth("supportsImageEffects", true),
    ];

    /// <summary>
    /// The value -1 becomes null in sendSystemInfoEvent, so the text goes out without a number.
    /// </summary>
    private static (string, string, int) Worded(string action, string? text) => (action, text ?? Unknown, EventHit.NoValue);

    /// <summary>
    /// Integer division rounds the label down to a multiple of step, but the value stays exact:
    /// 8000 with step 128 gives 62 * 128, so label "7936" and value 8000. A step of 0 would throw.
    /// </summary>
    private static (string, string, int) Number(string action, int number, int step = 1) =>
        (action, (number / step * step).ToString(CultureInfo.InvariantCulture), number);

    private static (string, string, int) Truth(string action, bool holds) => (action, holds ? "yes" : "no", holds ? 1 : 0);

    // Not string.GetHashCode, which changes from run to run.
    private static uint Hash(string? text) => (text ?? "").Aggregate(0u, (hash, letter) => hash * 31 + letter);
}
