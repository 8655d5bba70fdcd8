using Engine.Audio;

namespace Drive;

/// <summary>All that content could leave behind, as lines that can be compared between two visits to one place.</summary>
internal static class Traces
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    /// <summary>What does not depend on the window, the language or what the user has chosen to see.</summary>
    public static string[] BehindTheScenes() => [.. Holds(), .. Objects().Where(IsOnStage).SelectMany(OfStageObject)];

    public static string[] OfModel()
    {
        var orbit = ObjectInspectionCamera.Required;
        return
        [
            $"pose {orbit.GetCameraAction()}, history {HistoryManager.Required.ShouldUndoBeAvailable()}",
            .. Objects().Select(part => part.Get<Renderer>()).OfType<Renderer>().Where(renderer => renderer.IsRunning)
                .Select(renderer => $"{renderer.Object} is drawn in {renderer.Tint}"),
        ];
    }

    public static string[] OfPanels() =>
        [$"room {ScreenRoom.Taken}", .. UiFinder.Controls().Select(control => $"control {PathOf(control.Rect.Object)}")];

    /// <summary>With the lens, which makes room for them.</summary>
    public static string[] OfTexts() =>
    [
        $"lens {ObjectInspectionCamera.Required.MainCamera.LensShift:F2} {ObjectInspectionCamera.Required.MainCamera.LensZoom:F2}",
        .. UiFinder.VisibleTexts().Select(text => $"text \"{text}\""),
    ];

    /// <summary>Null when they are the same.</summary>
    public static string? Difference(string[] expected, string[] found)
    {
        static string Some(string[] lines) => $"{lines.Length} ({string.Join("; ", lines.Take(6))})";
        static string[] Beyond(string[] lines, string[] others) =>
            [.. lines.CountBy(line => line).Except(others.CountBy(line => line)).Select(line => line.Key)];

        var (more, less) = (Beyond(found, expected), Beyond(expected, found));
        return more.Length + less.Length == 0 ? null : $"too many: {Some(more)}, missing: {Some(less)}";
    }

    /// <summary>Whether all child processes end soon; a decoder is ended by a thread of its own. Only Linux is asked.</summary>
    public static bool ChildrenEnd() => !OperatingSystem.IsLinux() || SpinWait.SpinUntil(() => !HasDecoder(), Patience);

    /// <summary>Kana or Han characters, by which a text in the wrong language is told from a name that two languages share.</summary>
    public static bool IsAsian(string text) => text.Any(letter => letter is >= '\u3040' and <= '\u9fff');

    public static IEnumerable<SceneObject> Objects() => World.Roots.SelectMany(root => root.SelfAndDescendants());

    private static bool HasDecoder() => System.Diagnostics.Process.GetProcessesByName("ffmpeg").Any(process =>
    {
        try
        {
            return File.ReadLines($"/proc/{process.Id}/status").Contains($"PPid:\t{Environment.ProcessId}");
        }
        catch (IOException)
        {
            return false;
        }
    });

    /// <summary>What is on and what is held, beside the picture.</summary>
    public static IEnumerable<string> Holds()
    {
        var orbit = ObjectInspectionCamera.Required;
        return
        [
            .. ContentModes.Active.Select(mode => $"mode {mode.GetType().Name}"),
            .. InputGate.Reasons.Where(reason => !reason.EndsWith("the interface")).Select(reason => $"gate closed for {reason}"),
            .. AndroidBackButtonStack.Instance.IDs.Where(id => id != "main_menu").Select(id => $"Escape closes {id}"),
            .. Objects().Where(part => part.Get<SoundPlayer>() is { IsPlaying: true }).Select(part => $"{part} sounds"),
            $"scene \"{guiMenu.Required.currExtraScene}\", isolated {IsolateStructureManager.IsIsolateModeOn()}",
            $"info box kept away {InfoBoxPositioner.Required.IsHidden}",
            $"history halted {HistoryManager.Required.IsHistoryHalted()}, screens covered {SlidingScreens.AreCovered}",
            $"camera limits \"{orbit.GetLimitRotationString()}\", rig {orbit.GetParentRotation():F0}, roll {orbit.Z}, held {orbit.IsHeld}",
        ];
    }

    private static bool IsOnStage(SceneObject part) => part.Get<UiRect>() == null;

    private static IEnumerable<string> OfStageObject(SceneObject part)
    {
        yield return $"{part} below {part.Parent} on layer {part.Layer}";
        if (part.Get<Camera>() is { } camera)
            yield return $"{part} sees {camera.Enabled} {camera.CullingMask} {camera.FieldOfView} {camera.ViewRect.Size}";
        if (part.Get<Renderer>() is not { } drawn) yield break;
        if (drawn.Map != null || drawn.Substitute != null || drawn.ShowsMap) yield return $"{part} is painted";
        if (part.Get<BodyAppearanceController>() is { modelType: "" } look)
            yield return $"{part} looks {drawn.Look == look.GetSolidMaterial()} {drawn.Visibility} {drawn.Brightness} {part.Position:F2}";
    }

    private static string PathOf(SceneObject part) => part.Parent is { } parent ? $"{parent.Name}/{part.Name}" : part.Name;
}
