/*
 * Builds a repeatable scene for timing the renderer without the real body. Build hangs 2,000
 * renderers under one root, each with its own mesh from Spindle and a look drawn at random from
 * the solid ones, and returns the camera.
 */
namespace Bench;

/// <summary>A stand-in as large and as crowded as a body: 2,000 spindles of 250 triangles, in all the looks that are solid.</summary>
internal static class TestBody
{
    private const int Objects = 2000, Columns = 25, Rows = 5;

    public static Camera Build()
    {
        // The fixed seed gives the same body on each run. Adding, dropping or reordering a draw
        // changes all that follow, and figures no longer compare with earlier ones.
        var random = new Random(1);
        Look[] looks = [.. TissueLooks.All.Where(look => !look.IsTranslucent)];
        var root = new SceneObject("Test body");
        for (int i = 0; i < Objects; i++)
        {
            // The pick colour is unique to each object: the remainder and quotient by 50 go into
            // red and green in steps of 5, so object 1999 gets 245 and 195, still within a byte.
            new SceneObject($"Spindle {i}", root).Add(new Renderer
            {
                Mesh = Spindle($"Spindle {i}", random),
                Look = looks[random.Next(looks.Length)],
                PickColor = new Rgb((byte)(i % 50 * 5), (byte)(i / 50 * 5), 5),
            });
        }

        return new SceneObject("Camera").Add(new Camera { Background = Color.White, Bloom = { Enabled = true } });
    }

    private static Mesh Spindle(string name, Random random)
    {
        float Between(float least, float most) => float.Lerp(least, most, random.NextSingle());

        // The square root spreads the centres evenly over the flattened cross-section; a plain
        // random radius would crowd them around the axis.
        Vector3 center = Shapes.Around(Between(0, 1)) * MathF.Sqrt(Between(0, 1)) * new Vector3(0.7f, 0, 0.35f) + Vector3.UnitY * Between(-3, 3);
        var size = new Vector3(Between(0.015f, 0.06f), Between(0.05f, 0.25f), Between(0.015f, 0.06f));
        Quaternion tilt = Quaternion.CreateFromYawPitchRoll(Between(0, MathF.Tau), Between(0, 0.8f), 0);
        return Shapes.Grid(name, Columns, Rows, (u, v) =>
        {
            // The ends stay slightly open, so that no triangle is empty and cheap.
            Vector3 onBall = Shapes.OnBall(u, float.Lerp(0.05f, 0.95f, v));
            // Positions are multiplied by the size but normals divided by it, as an ellipsoid
            // needs to keep its normals upright on the stretched surface.
            return new Vertex(center + Vector3.Transform(onBall * size, tilt), Vector3.Transform(onBall / size, tilt))
            {
                Grain = Vector3.Transform(Vector3.UnitY, tilt),
            };
        });
    }
}
