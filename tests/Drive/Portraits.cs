using System.Globalization;

namespace Drive;

/// <summary>
/// For journeys: photographs structures as a user has them before him after a double click, once highlighted and once not, with the
/// bones and their own system around them. What hides one is hidden beforehand, with all that the program's button takes along.
/// </summary>
internal static class Portraits
{
    private static readonly (float Yaw, float Pitch)[] Sides =
        [(0, 8), (-40, 8), (-90, 8), (40, 8), (90, 8), (180, 8), (-140, 8), (140, 8), (0, 55), (180, 50), (0, -55), (180, -50)];

    // What is known from another side than its broadest: the tongue from above, the corpus callosum from the midline.
    private static readonly Dictionary<string, string> KnownFrom = Table("known-sides.tsv").ToDictionary(row => row[0], row => row[1]);

    private static Camera Eye => ObjectInspectionCamera.Required.MainCamera;
    private static BodyHighlightManager Looks => BodyHighlightManager.Required;
    private static SelectionFunctions Selecting => SelectionFunctions.Required;

    /// <summary>
    /// So many structures by chance, the same ones for the same seed, each in one sex. Runs for both sexes and for every share make up
    /// the whole sample. Answers how many this one took.
    /// </summary>
    public static int ByChance(string folder, int seed, int count, int share, int shares)
    {
        var (chance, sexes, chosen) = (new Random(seed), GenderController.Required, new List<string>());
        SceneObject[] all = [.. BodyState.Structures().Select(ClickSweep.WholeOf).Distinct()];
        chance.Shuffle(all);
        foreach (string id in all.Take(count).Select(UtilityFunctions.getID))
        {
            string either = chance.Next(2) == 0 ? GenderController.Female : GenderController.Male;
            if ((sexes.SexToShow(id) is var own and not "" ? own : either) == sexes.getGender()) chosen.Add(id);
        }
        return Of(folder, string.Join(',', chosen.Where((_, i) => i % shares == share)));
    }

    /// <summary>The structures with these ids, parted by commas.</summary>
    /// <param name="side">Yaw and pitch: where they are seen from instead of their best side.</param>
    public static int Of(string folder, string ids, string side = "")
    {
        string[] wanted = ids.Split(',', StringSplitOptions.RemoveEmptyEntries);
        foreach (string id in wanted)
        {
            var found = XMLFunctions.Required.Find(id) ?? throw new JourneyException($"There is no structure {id}.");
            var target = SystemLoader.Required.CopyInUse(found);
            ShowAmongItsOwn(target);
            FlyTo(target, Uncover(target, side != "" ? side : KnownFrom.GetValueOrDefault(id)));
            Save("selected");
            Selecting.deselectAll(force: true);
            Inspection.Rest();
            Save("plain");

            void Save(string look) => SafeFile.Write(Path.Combine(folder, $"{id}.{look}.png"), Graphics.Capture().EncodePng());
        }
        return wanted.Length;
    }

    private static void ShowAmongItsOwn(SceneObject target)
    {
        var visibility = VisibilityFunctions.Required;
        Selecting.deselectAll(force: true);
        visibility.hideAllSystems();
        var own = UtilityFunctions.findSystem(target);
        foreach (var system in visibility.systemsArray.Where(system => system == own || system.Name.StartsWith("Skeletal")))
            visibility.showChildren(system, force: true);
        Show(target);
        World.Step();
    }

    private static void Show(SceneObject target)
    {
        foreach (var part in target.GetAllInChildren<Renderer>()) Looks.ShowObject(part.Object, force: true);
    }

    /// <summary>Chooses the side from which most of it can be seen, if none is known, and hides what is still in the way there.</summary>
    private static Sight Uncover(SceneObject target, string? from)
    {
        var parts = target.GetAllInChildren<Renderer>().FindAll(IsDrawn);
        if (parts.Count == 0) throw new JourneyException($"Nothing of {target} is drawn.");
        // Beneath these it is not drawn at all, wherever it is seen from.
        foreach (var cover in parts.SelectMany(part => part.Covers)) Looks.HideObject(cover.Object, force: true);
        // A furrow is nothing without its gyri, nor an islet without its gland.
        var holders = XMLFunctions.Required.Body.Fittings.Where(held => target.IsWithin(held.Fitting)).SelectMany(held => held.Holders).ToArray();
        var others = Main_QX.Required.AllRenderers.Where(other => IsDrawn(other) && !parts.Contains(other)).ToArray();
        var touch = new Touch(parts);
        var known = from?.Split(',').Select(angle => float.Parse(angle, CultureInfo.InvariantCulture)).ToArray();
        var sights = Array.ConvertAll(known is [float yaw, float pitch] ? [(yaw, pitch)] : Sides, side =>
            Sight.From(CameraFunctions.PoseToFrame(target, side.Yaw, side.Pitch), parts, others, Stays, touch.IsWith));
        float largest = sights.Max(sight => sight.Area);
        var best = sights.MaxBy(sight => sight.Worth + sight.Area / largest)!;
        best.ClearFromNear(parts, others, Stays, touch.IsWith);
        foreach (var cover in best.Hidden) Looks.HideObject(cover.Object, force: true);
        foreach (var cover in best.Hidden.Select(cover => ClickSweep.WholeOf(cover.Object)).Distinct())
            VisibilityFunctions.Required.WithFittings(UtilityFunctions.getID(cover), hides: true);
        Show(target);
        return best;

        bool Stays(Renderer other) => holders.Any(other.Object.IsWithin);
    }

    /// <summary>By a double click where it shows; what is too thin to be hit is selected and centred without one.</summary>
    private static void FlyTo(SceneObject target, Sight sight)
    {
        CameraFunctions.Required.AnimateTo(sight.Start, 0);
        World.Step();
        var hands = new Hands(() => World.Step());
        foreach (var place in sight.Places)
        {
            var point = Eye.WorldToScreen(place);
            var under = Selecting.SecretColorToStructure.GetValueOrDefault(PickingColor.Quantise(Eye.Pick(point.AsVector2())));
            if (under?.IsWithin(target) != true) continue;
            hands.TryDo("doubleclick", $"{(int)point.X} {(int)(Screen.Height - point.Y)}");
            break;
        }
        if (Selecting.LastSelectedObject != target)
        {
            Selecting.deselectAll(force: true);
            Selecting.selectObject(target, force: true);
            CameraFunctions.Required.CenterOnStructure(target);
        }
        Inspection.Rest();
    }

    private static IEnumerable<string[]> Table(string name)
    {
        using var reader = new StreamReader(typeof(Portraits).Assembly.GetManifestResourceStream(name)!);
        return [.. reader.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(line => line.Split('\t'))];
    }

    private static bool IsDrawn(Renderer renderer) =>
        renderer.Mesh is { TriangleCount: > 0 } && (Eye.CullingMask >> renderer.Object.Layer & 1) == 1 && Looks.IsVisible(renderer.Object);
}
