using Authoring;
using Authoring.Body;
using Authoring.Body.Geometry;

namespace Tests.Body;

/// <summary>The body's shapes in the millimetres of its tables, as the content build left them in its cache.</summary>
public static class ShapedBody
{
    private static readonly Lazy<(Shaper Shaper, IReadOnlyList<Shape> Shapes)> Shaped = new(() =>
    {
        string Folder(string path) => Path.Combine(WorldTest.ProjectRoot, path);
        var build = new BuildContext(Folder("content"), Folder("build/resources"), Folder("build/cache"));
        var shaper = new Shaper(BodyTreeTests.Tables, build.Cache("shapes", Shaper.Makers));
        return (shaper, shaper.ShapeAll(build));
    });

    public static IReadOnlyList<Shape> Shapes => Shaped.Value.Shapes;

    /// <summary>All leaves in or below the ids or labels of a choice, which are parted by "|", as one surface.</summary>
    public static Surface Of(string choice) => Join(choice, shape => shape.Surface);

    /// <summary>The same as it is drawn from near.</summary>
    public static Surface FromNear(string choice) => Join(choice, shape => (Shaped.Value.Shaper.FineCastOf(shape.Part) ?? shape).Surface);

    private static Surface Join(string choice, Func<Shape, Surface> meshOf) => Surface.Join(choice.Split('|').SelectMany(name =>
    {
        Surface[] found = [.. Shapes.Where(shape => IsIn(shape.Part, name)).Select(meshOf)];
        return found.Length > 0 ? found : throw new ArgumentException($"Nothing is called \"{name}\".");
    }));

    private static bool IsIn(BodyPart? part, string name) =>
        part is not null && (part.Id == name || part.Label == name || IsIn(BodyTreeTests.Tables.ById.GetValueOrDefault(part.ParentId), name));
}
