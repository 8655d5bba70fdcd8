namespace Authoring.Models;

/// <summary>
/// What shows of the root of a branch once its stem is hidden: the rim that lay on the stem's wall, as thick as a wall, and behind it the lumen,
/// or the cut through a nerve. All of it lies within the stem and the branch.
/// </summary>
/// <param name="course">The branch's, from its end on.</param>
public sealed class RootEnd(Knot[] course, float radius, bool isHollow)
{
    /// <summary>In radii: how thick the rim is.</summary>
    private const float Thickness = 0.12f;

    /// <summary>The rings of the lumen. In radii, how far up the branch each lies and how wide it is; and its shadow.</summary>
    private static readonly (float Lead, float Girth, float Shadow)[] Lumen = [(0, 0.84f, 0.25f), (0.25f, 0.78f, 0.5f), (0.9f, 0.72f, 0.85f)];

    /// <summary>The same for a nerve, which is solid.</summary>
    private static readonly (float Lead, float Girth, float Shadow)[] Core = [(0, 0.84f, 0)];

    private readonly float[] along = AxisLine.Distances(course);

    /// <summary>Closes a mesh.</summary>
    /// <param name="rings">What is added to it before that, beginning with the edge of the mesh and ending with the rim.</param>
    /// <param name="wall">For each point of the rim, where the branch by itself would enter the stem.</param>
    public void Close(Surface mesh, int[][] rings, Vector3[] wall)
    {
        (float Lead, Vector3 Arm)[] places = Array.ConvertAll(wall, PlaceOf);
        SurfacePoint[] rim = Array.ConvertAll(rings[^1], point => mesh.Points[point]);

        // At its edge the rim faces as the stem does, or that would show as a line.
        Vector3[] aside = [.. rim.Select((point, i) => (point.Position - wall[i]).Across(point.Normal).Unit())];
        (float Lead, float Girth, float Shadow)[] inside = isHollow ? Lumen : Core;
        float bottom = places.Average(place => place.Lead) + inside[^1].Lead * radius;
        Vector3 facing = (At(bottom - radius / 2) - At(bottom + radius / 2)).Unit();
        rings =
        [
            .. rings,
            [.. rim.Select((point, i) => mesh.Add(point with { Position = point.Position - point.Normal * (Thickness * radius), Normal = (aside[i] - point.Normal / 2).Unit() }))],
            .. inside.Select(ring => places.Select((place, i) => mesh.Add(rim[i] with
            {
                Position = At(place.Lead + ring.Lead * radius) + place.Arm * ring.Girth,
                Normal = isHollow ? -place.Arm.Unit() : facing,
                Shadow = MathF.Max(ring.Shadow, rim[i].Shadow),
            })).ToArray()),
        ];
        int[] around = [.. Enumerable.Range(0, rim.Length), 0];
        mesh.AddGrid(rings, around);
        int middle = mesh.Add(rim[0] with { Position = At(bottom), Normal = facing, Shadow = inside[^1].Shadow });
        foreach ((int i, int next) in around.Zip(around.Skip(1)))
            mesh.Triangles.Add(new Triangle(rings[^1][next], rings[^1][i], middle));
    }

    /// <summary>How far along the axis a place lies, and how it lies beside that.</summary>
    private (float Lead, Vector3 Arm) PlaceOf(Vector3 place) => Enumerable.Range(1, course.Length - 1)
        .Select(i => (Lead: along[i - 1], Start: course[i - 1].Place, On: course[i - 1].NearestTo(place, course[i]).Place))
        .Select(on => (on.Lead + Vector3.Distance(on.Start, on.On), place - on.On)).MinBy(on => on.Item2.LengthSquared());

    private Vector3 At(float lead)
    {
        int next = Array.FindIndex(along, length => length >= lead);
        return next < 1 ? course[next < 0 ? ^1 : 0].Place : Vector3.Lerp(course[next - 1].Place, course[next].Place, (lead - along[next - 1]) / (along[next] - along[next - 1]));
    }
}
