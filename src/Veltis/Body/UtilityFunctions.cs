using System.Globalization;

namespace Veltis.Body;

/// <summary>
/// Questions about the model's tree. A structure's object is named "label#tag~id". Each "^" in front of that passes a tap
/// one parent up; a tag that begins with "male" or "female" gives it to one sex.
/// </summary>
public static class UtilityFunctions
{
    /// <summary>Visibility levels, as <see cref="findSystemObjectVisibility"/> answers them.</summary>
    public const int NothingBelow = -1, Hidden = 0, Faded = 1, Shown = 2;

    /// <summary>The text after the last "~"; the whole name when it has none.</summary>
    public static string getID(string name) => name[(name.LastIndexOf('~') + 1)..];

    public static string getID(SceneObject? obj) => obj == null ? "" : getID(obj.Name);

    /// <summary>The text after the last "~"; "" when the name has none.</summary>
    public static string GetObjectID(string name) => name.Contains('~') ? getID(name) : "";

    public static string GetObjectID(SceneObject? obj) => obj == null ? "" : GetObjectID(obj.Name);

    /// <summary>The pieces of a cut structure carry its id with "-" and an ending of their own.</summary>
    public static string WithoutPieceSuffix(string id) => id.IndexOf('-') is > 0 and var dash ? id[..dash] : id;

    /// <summary>An object and the groups that it lies in, up to its system.</summary>
    public static IEnumerable<SceneObject> Lineage(SceneObject? obj)
    {
        for (; obj is { Name: not Main_QX.ComponentName }; obj = obj.Parent) yield return obj;
    }

    /// <summary>Numbers in data have a point, whatever the system's language.</summary>
    public static CultureInfo GetCultureInfo() => CultureInfo.InvariantCulture;

    /// <summary>True for a structure, false for a group.</summary>
    public static bool HasRenderer(this SceneObject obj) => obj.Get<Renderer>() != null;

    /// <summary>The root of the system, or of the extra scene, that an object lies in.</summary>
    public static SceneObject? findSystem(SceneObject? obj) => obj switch
    {
        null => null,
        { Parent: null } => Main_QX.Required.FullBody,
        { Parent.Name: Main_QX.ComponentName } => obj,
        _ => findSystem(obj.Parent),
    };

    /// <summary>An object is its own ancestor.</summary>
    public static bool isAncestor(SceneObject obj, SceneObject potentialAncestor) => obj.IsWithin(potentialAncestor);

    /// <summary>Such a group is one structure in several pieces.</summary>
    public static bool HasCaratedChildren(SceneObject obj) => obj.Children.Any(child => child.Name.StartsWith('^'));

    /// <summary>Follows first children only.</summary>
    public static SceneObject? findRendererInGroup(SceneObject obj) =>
        obj.HasRenderer() ? obj : obj.Children is [var first, ..] ? findRendererInGroup(first) : null;

    /// <summary>Puts an object and all below it on a layer, but what already belongs to one sex stays with it.</summary>
    public static void setLayer(SceneObject? obj, int layer)
    {
        if (obj == null) return;
        if (obj.Layer is not (BodyLayers.Male or BodyLayers.Female)) obj.Layer = layer;
        foreach (var child in obj.Children) setLayer(child, layer);
    }

    /// <summary>The highest visibility level of a structure or of anything in a group. A duplicate counts with its other copy.</summary>
    public static int findSystemObjectVisibility(SceneObject obj)
    {
        if (obj.HasRenderer()) return LevelOf(obj, SystemLoader.Required.DuplicateOf(obj) ?? obj);
        int highest = NothingBelow;
        for (int i = 0; i < obj.Children.Count && highest < Shown; i++)
            highest = Math.Max(highest, findSystemObjectVisibility(obj.Children[i]));
        return highest;
    }

    /// <summary>The same, with a group that holds no structure counting as hidden.</summary>
    public static int findSystemVisibility(SceneObject obj) => Math.Max(Hidden, findSystemObjectVisibility(obj));

    /// <summary>The lowest level in a group: it is shown only when all of it is.</summary>
    public static int findGroupVisibility(SceneObject obj) =>
        obj.HasRenderer() ? findSystemObjectVisibility(obj) : obj.Children.Select(findGroupVisibility).Append(Shown).Min();

    public static bool isObjectSelected(SceneObject obj) => SelectionFunctions.Required.SelectedObjects.Contains(obj);

    private static int LevelOf(SceneObject one, SceneObject other)
    {
        var looks = BodyHighlightManager.Required;
        if (looks.IsHidden(one) && looks.IsHidden(other)) return Hidden;
        return looks.IsFaded(one) || looks.IsFaded(other) ? Faded : Shown;
    }
}
