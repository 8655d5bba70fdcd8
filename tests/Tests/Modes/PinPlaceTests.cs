/*
 * Compares the pins that ship for each muscle with the landmarks that a table names for it. The
 * test goes through the muscles, turns each pin into the landmark ids beneath it with
 * LandmarksUnder, and pairs these off with the wanted ones. The surfaces of the bones are kept in
 * a dictionary, as many muscles pin the same bone.
 */
using Authoring.Body.Geometry;
using Authoring.Landmarks;
using Authoring.Myology;
using Tests.Timeline;

namespace Tests.Modes;

/// <summary>
/// Pins and landmarks are authored apart, so each checks the other. pins.tsv is written from the muscles' definitions: the landmark of
/// each pin in turn, leaving out those on structures that have no landmarks.
/// </summary>
public class PinPlaceTests : TimelineTest
{
    /// <summary>In millimetres: a pin on the edge of a ridge or a tubercle still stands on it.</summary>
    private const float Margin = 1.5f;

    private readonly MeshShelf meshes = new("Models/landmark_meshes");
    private readonly Dictionary<string, (Mesh Mesh, Surface Surface, RayTree Tree)> bones = [];

    [Theory]
    [InlineData("male")]
    [InlineData("female")]
    public void EveryPinStandsOnTheLandmarkThatItsMusclesDefinitionNames(string sex)
    {
        Until(() => LandmarkManager.Required.allViews.Count > 0);
        var named = Table.Read(Path.Combine(ProjectRoot, "tests/Tests/Modes/pins.tsv")).Rows
            .ToDictionary(row => "muscle_" + row["muscle"], row => row.List("pins"));
        List<string> faults = [];
        foreach (string muscle in StructureManager.GetAllStructureIDs().Where(StructureManager.DoesStructureHaveMuscleDetails)
            .DistinctBy(MuscleDetailsJSON.EntryIDOf))
        {
            string entry = MuscleDetailsJSON.EntryIDOf(muscle)!;
            // An entry whose last character but one is an underscore loses its two-character
            // ending, so "muscle_x_l" is looked up as "muscle_x".
            string[] wanted = named[entry[^2] == '_' ? entry[..^2] : entry];
            // A pin with an empty sex counts for both.
            TableRow[] pins = [.. Resources.LoadTable(Veltis.Modes.PinSet.Path + muscle)!.Rows
                .Where(row => row["what"] == "pin" && (row["sex"] == "" || row["sex"] == sex))];
            // OfType drops the nulls of structures that have no landmarks.
            List<string[]> found = [.. pins.Select(LandmarksUnder).OfType<string[]>()];
            string report = string.Join("; ", found.Select(terms => string.Join('/', terms)));
            foreach (string term in wanted)
            {
                // A pin that is matched is removed, so two wanted terms need two pins even if they
                // are the same.
                if (found.Find(terms => terms.Contains(term)) is { } pin) found.Remove(pin);
                else faults.Add($"{entry} has no pin on {term}, but: {report}");
            }
            // Pins left over fail at once only while nothing is missing; otherwise the fuller list
            // of faults is reported at the end.
            Assert.True(found.Count == 0 || faults.Count > 0, $"{entry} has pins of which the table says nothing: {report}");
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>Null where the structure has no landmarks.</summary>
    private string[]? LandmarksUnder(TableRow pin)
    {
        string id = pin["id"];
        if (meshes.TrianglesOf(id) == 0) return null;
        if (!bones.TryGetValue(id, out var bone))
        {
            Mesh cut = meshes.Take(id)!;
            Surface surface = Specimen.ToSurface(cut);
            bone = bones[id] = (cut, surface, new RayTree(surface));
        }
        Vector3 place = Specimen.ToTable(new(ActionModel.Numbers(pin["place"], 3)));
        // The landmarks may belong to a larger part that holds this leaf, so the first view along
        // the lineage is taken.
        var rows = UtilityFunctions.Lineage(Structure(id))
            .Select(part => LandmarkManager.Required.allViews.GetValueOrDefault(UtilityFunctions.getID(part))).First(view => view != null)!
            .fields.Rows;
        // Gathers the vertices within the margin and puts a corner of the nearest facet first, so
        // a pin amid a large facet still gets an answer. A pin more than 5 mm off the bone throws.
        // The vertex's Uv gives the parcel: 0 is no landmark, and parcel 3 is the row at index 2.
        return
        [
            .. Enumerable.Range(0, bone.Surface.Points.Count).Where(i => Vector3.Distance(bone.Surface.Points[i].Position, place) < Margin)
                .Prepend(bone.Tree.Nearest(place, 5)!.Value.Facet.Corners.A)
                .Select(i => Rainbow.ParcelAt(bone.Mesh.Vertices[i].Uv)).Distinct()
                .Select(parcel => parcel == 0 ? "nothing" : rows[parcel - 1].ID),
        ];
    }
}
