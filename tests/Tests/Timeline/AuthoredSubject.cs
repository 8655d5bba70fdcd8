/*
 * Splits the structures on screen into a subject and the rest, then measures the subject's outline
 * in pixels and how much of it is left uncovered. The split is made once, in the constructor,
 * while the outline and the line of sight are worked out anew from the present camera and looks at
 * each read. A subject therefore has to be created after the scene, the sex and the selection are
 * set, and created again once they change. The factory methods differ only in the test that
 * decides whether a part belongs.
 */
using System.IO.Enumeration;
using System.Text.RegularExpressions;
using Authoring.Texts;

namespace Tests.Timeline;

/// <summary>Some of the structures on screen, among the others that are.</summary>
internal sealed class AuthoredSubject
{
    private readonly ILookup<bool, SceneObject> isSubject;

    private AuthoredSubject(Func<SceneObject, bool> belongs) => isSubject = OnScreen().ToLookup(belongs);

    public bool IsThere => isSubject[true].Any();

    /// <summary>In pixels.</summary>
    public Rect Outline
    {
        get
        {
            // Each vertex is taken into world space and then projected, because perspective
            // decides which of them ends up outermost. With no parts the box stays empty, so ask
            // IsThere first.
            Bounds box = Bounds.Empty;
            foreach (Sight.Placed part in isSubject[true].Select(Placed))
            {
                foreach (PackedVertex vertex in part.Mesh.Vertices)
                    box = box.Including(Camera.WorldToScreen(Vector3.Transform(vertex.Position, part.World)));
            }
            return Rect.Between(box.Min.AsVector2(), box.Max.AsVector2());
        }
    }

    /// <summary>The share of its outline that nothing opaque lies over.</summary>
    public float Uncovered => Sight.Uncovered;

    /// <summary>
    /// Faded parts and translucent materials are dropped from the obstacles, but not from the
    /// subject itself. Each read builds a new Sight, which is why PixelsSeenIn keeps one in a
    /// local.
    /// </summary>
    private Sight Sight => new(Camera.Object.Position, Camera.Object.Rotation, [.. isSubject[true].Select(Placed)],
        [.. isSubject[false].Where(part => !Looks.IsFaded(part)).Select(Placed).Where(part => !part.Renderer.Look.IsTranslucent)]);

    private static BodyHighlightManager Looks => BodyHighlightManager.Required;

    private static Camera Camera => ObjectInspectionCamera.Required.MainCamera;

    public static AuthoredSubject Selected() => new(Looks.IsSelected);

    /// <summary>What a block frames; everything, if it does not say.</summary>
    public static AuthoredSubject FramedBy(Block block)
    {
        string[] framed = [.. block.Lines("frame").SelectMany(line => line.Items())];
        // One match anywhere in a part's lineage is enough, so naming a group brings in its
        // members.
        return new(part => framed is [] || UtilityFunctions.Lineage(part).Any(owner => framed.Any(item => IsCalled(owner, item))));
    }

    /// <summary>What is on screen and named in an English text, by any of its names. Of names that overlap the longest counts.</summary>
    public static List<(string Name, AuthoredSubject Subject)> NamedIn(string text)
    {
        var bearers = OnScreen().SelectMany(part => UtilityFunctions.Lineage(part)).Distinct()
            .SelectMany(NamesOf, (bearer, name) => (bearer, name)).ToLookup(each => each.name, each => each.bearer);
        var named = new List<(string, AuthoredSubject)>();
        // A name that is found is cut out of the text before shorter ones are tried. If "femoral
        // nerve" and "nerve" are both on screen, "the femoral nerve" gives only the first.
        foreach (var name in bearers.OrderByDescending(each => each.Key.Length))
        {
            string rest = Regex.Replace(text, $@"\b{Regex.Escape(name.Key)}(s|es)?\b", "", RegexOptions.IgnoreCase);
            if (rest == text) continue;
            text = rest;
            named.Add((name.Key, new(part => UtilityFunctions.Lineage(part).Any(name.Contains))));
        }
        return named;
    }

    /// <summary>About how many pixels of it can be seen within a part of the screen.</summary>
    public float PixelsSeenIn(Rect room)
    {
        Rect outline = Outline;
        // Without the clamp at zero, a room that misses the outline on both axes would multiply
        // two negative sides into a positive count.
        Vector2 shared = Vector2.Max(Vector2.Min(outline.Max, room.Max) - Vector2.Max(outline.Min, room.Min), default);
        Sight sight = Sight;
        // Pixels per unit of slope away from the view axis: a height of 1000 and a field of view
        // of 90 degrees give 500. It is squared below because it scales an area.
        float slope = Screen.Height / 2 / MathF.Tan(Camera.FieldOfView / 2 * MathF.PI / 180);
        return sight.Area * sight.Uncovered * slope * slope * (shared.X / outline.Width) * (shared.Y / outline.Height);
    }

    private static IEnumerable<SceneObject> OnScreen() =>
        BodyState.Structures().Where(part => !BodyState.IsOfOtherSex(part) && Looks.IsVisible(part));

    /// <summary>"Trachea (windpipe), L" has two names; "Sinoatrial (SA) node" has one.</summary>
    private static IEnumerable<string> NamesOf(SceneObject structure)
    {
        string id = guiMenu.Required.ConvertSpecialIDToNormal(UtilityFunctions.getID(structure));
        string name = Regex.Replace(StructureManager.structureList.GetValueOrDefault(id)?.fields.name ?? "", ", [LR]$|#.*", "");
        // The first pattern removes brackets anywhere, the second reads them only at the end of
        // the name; a missing second name is the empty string, filtered out below.
        string[] names = [Regex.Replace(name, @" \([^)]*\)", ""), Regex.Match(name, @"\(([^)]*)\)$").Groups[1].Value];
        return names.Where(each => each != "").Select(each => each.ToLowerInvariant());
    }

    private static Sight.Placed Placed(SceneObject part) => Sight.Placed.Of(part.Get<Renderer>()!);

    private static bool IsCalled(SceneObject structure, string item)
    {
        // The label ends before the first '#' or '~'. The item "Tibia" matches "Tibia", "Tibia, L"
        // and "Tibia, R"; wildcards work too, and case is ignored.
        string label = structure.Name.Split('#', '~')[0].TrimStart('^');
        return UtilityFunctions.getID(structure) == item
            || new[] { item, item + ", L", item + ", R" }.Any(pattern => FileSystemName.MatchesSimpleExpression(pattern, label));
    }
}
