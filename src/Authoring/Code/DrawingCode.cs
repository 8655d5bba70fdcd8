using System.Reflection;

namespace Authoring.Code;

/// <summary>The code of the program that draws the pictures, with the shaders and colours that are built into it.</summary>
internal static class DrawingCode
{
    /// <summary>Changes when the same scene may be painted differently.</summary>
    public static string Brush { get; } =
        $"{CompiledCode.ReachedFrom(typeof(FrameDrawer), typeof(Picture)).Hash} {HashOfFilesIn(typeof(FrameDrawer).Assembly)}";

    /// <summary>Changes when any of the program does something else, and may put something else on a picture.</summary>
    public static string StagingOf(string program)
    {
        var whole = Assembly.LoadFrom(program);
        return $"{CompiledCode.HashOf(whole.GetTypes().Concat(typeof(FrameDrawer).Assembly.GetTypes()))} {HashOfFilesIn(whole)}";
    }

    private static string HashOfFilesIn(Assembly part) => BuildCache.Hash(string.Concat(part.GetManifestResourceNames().Select(name =>
    {
        using var reader = new StreamReader(part.GetManifestResourceStream(name)!);
        return name + reader.ReadToEnd();
    })));
}
