namespace Engine.Canvas;

/// <summary>A distance for each side. A single number serves all four, a pair is (across, up and down).</summary>
public readonly record struct Edges(float Left, float Top, float Right, float Bottom)
{
    public static implicit operator Edges(float all) => new(all, all, all, all);

    public static implicit operator Edges((float X, float Y) pair) => new(pair.X, pair.Y, pair.X, pair.Y);

    public float Lead(int axis) => axis == 0 ? Left : Top;

    public float Sum(int axis) => axis == 0 ? Left + Right : Top + Bottom;
}
