/*
 * Carries each point back into the space of the inner form, asks that form there, and scales the
 * answer to outer millimetres.
 */
using System.Runtime.Intrinsics;

namespace Authoring.Body.Sculpting;

/// <summary>A form that was made around the origin: stretched, turned about x, y and z, and set in its place.</summary>
public sealed class PlacedForm : QuartetForm
{
    private readonly Form form;
    private readonly Matrix4x4 back;
    private readonly float leastStretch;

    public PlacedForm(Form form, Vector3 place, Vector3 degrees, Vector3 stretch)
    {
        // Vectors are rows here, so the stretch comes first, along the form's own axes, and the
        // move last.
        Matrix4x4 there = Matrix4x4.CreateScale(stretch) * Numbers.Turn(degrees) * Matrix4x4.CreateTranslation(place);
        if (!Matrix4x4.Invert(there, out back))
            throw new FormatException("A form cannot be stretched to nothing.");
        this.form = form;
        leastStretch = MathF.Min(MathF.Abs(stretch.X), MathF.Min(MathF.Abs(stretch.Y), MathF.Abs(stretch.Z)));
        Extent = Enumerable.Range(0, 8).Aggregate(Bounds.Empty, (box, corner) =>
            box.Including(Vector3.Transform(form.WholeExtent.Min + form.WholeExtent.Size * CubeSheets.Corners[corner], there)));
    }

    /// <summary>
    /// Scaling by the least stretch keeps distances outside from being too large where the stretch
    /// is uneven. With a least stretch of 0.5, a limit of 3 is passed on as 6, and an answer of 4
    /// comes back as 2.
    /// </summary>
    public override Vector128<float> DistancesWithin(in Quartet points, Vector128<float> farthest) => form.DistancesWithin(
        new(Vector3.Transform(points[0], back), Vector3.Transform(points[1], back), Vector3.Transform(points[2], back), Vector3.Transform(points[3], back)),
        farthest / leastStretch) * leastStretch;
}
