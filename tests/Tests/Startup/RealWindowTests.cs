/*
 * Starts the built program on an X server without a monitor and works it from outside.
 * StartProgram brings up the server, learns its display number and then launches the program on
 * it. Hand sends mouse and keys through xdotool, while Kept and PixelsInTheMiddle read the
 * preferences file and the server's screen file to see what came of it. Since nothing reports when
 * a step is done, Repeat tries until a condition holds. Dispose ends whatever was started.
 */
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Tests.Startup;

/// <summary>The program as a user starts it: in a window of its own, on a virtual screen, with real time and events.</summary>
public sealed class RealWindowTests : WorldTest
{
    private const int Width = 1280, Height = 720;
    /// <summary>
    /// The limit holds for each wait and not for a test as a whole.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(2);

    private readonly List<Process> started = [];
    private string display = "";

    public override void Dispose()
    {
        // The order is reversed so that the program ends before the screen that it draws on.
        // Waiting for each exit keeps processes from using their files while the base class cleans
        // up.
        foreach (Process process in Enumerable.Reverse(started))
        {
            process.Kill(entireProcessTree: true);
            process.WaitForExit();
            process.Dispose();
        }
        base.Dispose();
    }

    [OnLinux]
    public void ANewUserPassesTheSlidesOpensATileAndQuits()
    {
        Process program = StartProgram();
        // xdotool prints a geometry only once it has found the window. No window manager runs
        // here, so the focus has to be given explicitly for the keys to arrive.
        Repeat("a window", () => Hand("search", "--onlyvisible", "--name", "^Veltis$", "windowfocus", "getwindowgeometry") != "");
        string geometry = Hand("getwindowfocus", "getwindowgeometry", "--shell");
        // The shell form prints the window's number first and then X, Y, WIDTH and HEIGHT, each as
        // NAME=value; the range 1..5 takes these four.
        int[] place = [.. geometry.Split('\n')[1..5].Select(line => int.Parse(line.Split('=')[1]))];
        Assert.True(place[0] >= 0 && place[1] >= 0 && place[0] + place[2] <= Width && place[1] + place[3] <= Height, geometry);

        ClickUntil("the slides' end", (1000, 670), () => Kept().Contains("last_launched_version"));
        ClickUntil("an opened view", (400, 300), () => Kept().Contains("\"savedState_content_settings\": \"view_"));
        // A twentieth of the screen is 46080 pixels, which is about 15 percent of the strip that
        // is counted.
        Repeat("a heart on the screen", () => PixelsInTheMiddle((red, green) => red > green + 40) > Width * Height / 20);

        // The keys are sent anew if the program is still running a second later, since a key can
        // be lost just as a click can.
        Repeat("the end", () =>
        {
            Hand("key", "--delay", "1000", "Escape", "Return");
            return program.WaitForExit(TimeSpan.FromSeconds(1));
        });
        Assert.Equal(0, program.ExitCode);
        Assert.DoesNotContain("Exception", program.StandardError.ReadToEnd());
        // A proper end has to clear the mark by which the next start would recognise a crash.
        Assert.DoesNotContain("\"crashDetection\": 1", Kept());
    }

    [OnLinux]
    public void WithoutADriverABoxSaysWhatToDo()
    {
        // The path for drivers leads to a folder that has none, and the version is forced down to
        // 2.1, so the program cannot get the graphics that it needs.
        Process program = StartProgram(("LIBGL_DRIVERS_PATH", Scratch), ("MESA_GL_VERSION_OVERRIDE", "2.1"));
        while (program.StandardError.ReadLine() is var line && line?.Contains("install or update the driver") != true) Assert.NotNull(line);
        Repeat("the box", () => PixelsInTheMiddle((red, _) => red > 128) > 5000);
    }

    private static void Repeat(string awaited, Func<bool> attempt)
    {
        // The attempt comes first and the clock is read only between attempts, so a condition that
        // already holds passes without delay.
        for (var watch = Stopwatch.StartNew(); !attempt(); Thread.Sleep(200))
            Assert.True(watch.Elapsed < Patience, $"Waited in vain for {awaited}.");
    }

    // A press that comes while something slides is dropped, and nothing outside the program tells when that is.
    private void ClickUntil(string awaited, (int X, int Y) place, Func<bool> condition) => Repeat(awaited, () =>
    {
        Hand("mousemove", $"{place.X}", $"{place.Y}", "sleep", "0.2", "click", "1", "sleep", "1");
        return condition();
    });

    private Process StartProgram(params (string Name, string Value)[] variables)
    {
        // With -displayfd the server picks a free display and writes its number to the output, so
        // parallel runs do not collide. -noreset keeps it going when an xdotool call disconnects
        // as its last client, and -fbdir puts the picture into a file.
        Process screen = Start("Xvfb", ["-displayfd", "1", "-noreset", "-screen", "0", $"{Width}x{Height}x24", "-fbdir", Scratch]);
        // The line arrives only when the server is ready, so reading it also serves as the wait
        // for it.
        display = ":" + screen.StandardOutput.ReadLine();
        return Start("dotnet", [Drive.Driver.Built("Veltis"), "--lang", "en", "--data", Host.UserFolder], variables);
    }

    /// <summary>
    /// Reading to the end waits until xdotool is done, which keeps the inputs in order.
    /// </summary>
    private string Hand(params string[] arguments) => Start("xdotool", arguments).StandardOutput.ReadToEnd();

    private Process Start(string program, string[] arguments, params (string Name, string Value)[] variables)
    {
        var start = new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true };
        foreach ((string name, string value) in variables.Append(("DISPLAY", display)).Append(("SDL_VIDEO_DRIVER", "x11")))
            start.Environment[name] = value;
        started.Add(Process.Start(start)!);
        return started[^1];
    }

    private static string Kept()
    {
        // The file may not exist yet or may be in use. Empty text then counts as "not yet", and
        // Repeat asks again.
        try
        {
            return File.ReadAllText(Path.Combine(Host.UserFolder, Session.PreferencesFile));
        }
        catch (IOException)
        {
            return "";
        }
    }

    private int PixelsInTheMiddle(Func<byte, byte, bool> counts)
    {
        byte[] screen = File.ReadAllBytes(Path.Combine(Scratch, "Xvfb_screen0"));
        // The pixels are the last part of the file, behind a header and a colour table, so they
        // are measured from the end. Each takes four bytes, with red in bits 16 to 23 and green in
        // bits 8 to 15.
        uint[] pixels = [.. MemoryMarshal.Cast<byte, uint>(screen.AsSpan(screen.Length - Width * Height * sizeof(uint)))];
        return pixels.Index().Count(pixel => Math.Abs(pixel.Index % Width - Width / 2) < Width / 6
                                             && counts((byte)(pixel.Item >> 16), (byte)(pixel.Item >> 8)));
    }

    private sealed class OnLinuxAttribute : FactAttribute
    {
        /// <summary>
        /// A text in Skip makes xUnit pass over the test and show the reason, while null lets it
        /// run.
        /// </summary>
        public OnLinuxAttribute() => Skip = OperatingSystem.IsLinux() ? null : "The virtual screen is X11's.";
    }
}
