using System.IO.Enumeration;
using Authoring.Texts;

namespace Tests.Timeline;

/// <summary>Some of the structures on screen, among the others that are.</summary>
internal sealed class AuthoredSubject
{
    private readonly ILookup<bool, SceneObject> isSubject;

    private AuthoredSubject(Func<SceneObject, bool> belongs) =>
        isSubject = BodyState.Structures().Where(part => !BodyState.IsOfOtherSex(part) && Looks.IsVisible(part)).ToLookup(belongs);

    public bool IsThere => isSubject[true].Any();

    /// <summary>In pixels.</summary>
    public Rect Outline
    {
        get
        {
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
    public float Uncovered => new Sight(Camera.Object.Position, Camera.Object.Rotation, [.. isSubject[true].Select(Placed)],
        [.. isSubject[false].Where(part => !Looks.IsFaded(part)).Select(Placed).Where(part => !part.Renderer.Look.IsTranslucent)])
        .Uncovered;

    private static BodyHighlightManager Looks => BodyHighlightManager.Required;

    private static Camera Camera => ObjectInspectionCamera.Required.MainCamera;

    public static AuthoredSubject Selected() => new(Looks.IsSelected);

    /// <summary>What a block frames; everything, if it does not say.</summary>
    public static AuthoredSubject FramedBy(Block block)
    {
        string[] framed = [.. block.Lines("frame").SelectMany(line => line.Items())];
        return new(part => framed is [] || UtilityFunctions.Lineage(part).Any(owner => framed.Any(item => IsCalled(owner, item))));
    }

    private static Sight.Placed Placed(SceneObject part) => Sight.Placed.Of(part.Get<Renderer>()!);

    private static bool IsCalled(SceneObject structure, string item)
    {
        string label = structure.Name.Split('#', '~')[0].TrimStart('^');
        return UtilityFunctions.getID(structure) == item
            || new[] { item, item + ", L", item + ", R" }.Any(pattern => FileSystemName.MatchesSimpleExpression(pattern, label));
    }
}
