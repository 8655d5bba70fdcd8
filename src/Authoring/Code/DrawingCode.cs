using System.Reflection;

namespace Authoring.Code;

/// <summary>The code of the program that draws the pictures.</summary>
internal sealed class DrawingCode(string program)
{
    /// <summary>The renderer, and what it reckons with and hands its pixels to.</summary>
    private static readonly string[] Painting = ["Engine.Rendering", "Engine.Rendering.Gl"];
    private static readonly string[] Tools = ["Engine.Scene.Bounds", "Engine.Scene.Color", "Engine.Scene.Rect", "Engine.Assets.Picture"];

    private Type[] Types => field ??= [.. Parts.SelectMany(part => Assembly.LoadFrom(part).GetTypes())];

    private IEnumerable<string> Parts => new[] { program, Path.Combine(Path.GetDirectoryName(program)!, "Engine.dll") }.Where(File.Exists);

    /// <summary>Changes with every edit of the program, and is had at once.</summary>
    public string Build => string.Join(' ', Parts.Select(part => StepStamp.Hash(File.ReadAllBytes(part))));

    /// <summary>Changes when any of the program does something else, and may put something else on a picture.</summary>
    public string Staging => CompiledCode.HashOf(Types);

    /// <summary>Changes when the same things may be painted differently.</summary>
    public string Brush => CompiledCode.HashOf(Types.Where(type => Painting.Contains(type.Namespace) || Tools.Contains(type.FullName)));
}
