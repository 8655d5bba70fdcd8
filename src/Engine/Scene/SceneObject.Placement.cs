/*
 * Holds an object's placement as position, rotation and scale relative to its parent, and derives
 * world values through the chain of parents. The world matrix is computed on first read and then
 * cached. A local setter that gets a new value calls Moved, which drops the cached matrices of the
 * object and its descendants and then tells their components. World setters convert to the
 * parent's frame and go through the local setters.
 */
namespace Engine.Scene;

// Left-handed: x right, y up, z forward. Matrices act on row vectors, as System.Numerics has them.
public sealed partial class SceneObject
{
    private Vector3 localPosition;
    private Vector3 localScale = Vector3.One;
    private Quaternion localRotation = Quaternion.Identity;
    /// <summary>
    /// Null once the rotation was changed as a quaternion; LocalEuler then works the angles out
    /// from it.
    /// </summary>
    private Vector3? eulerAsSet = Vector3.Zero;
    private Matrix4x4? worldMatrix;

    public Vector3 LocalPosition
    {
        get => localPosition;
        set
        {
            if (localPosition == value) return;
            localPosition = value;
            Moved();
        }
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            if (localScale == value) return;
            localScale = value;
            Moved();
        }
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            if (localRotation == value) return;
            (localRotation, eulerAsSet) = (value, null);
            Moved();
        }
    }

    /// <summary>Degrees, about z, then x, then y. Angles that were set read back as exactly those numbers.</summary>
    public Vector3 LocalEuler
    {
        get => eulerAsSet ?? Angles.ToEuler(localRotation);
        set
        {
            LocalRotation = Angles.FromEuler(value);
            // Comes last because the rotation setter clears it. 370 degrees thus reads back as
            // 370.
            eulerAsSet = value;
        }
    }

    public Vector3 Position
    {
        get => WorldMatrix.Translation;
        set => LocalPosition = Parent?.ToLocalPoint(value) ?? value;
    }

    public Quaternion Rotation
    {
        // The right factor turns first: the local turn, then the parent's.
        get => ParentRotation * localRotation;
        set => LocalRotation = Quaternion.Inverse(ParentRotation) * value;
    }

    /// <summary>World angles; kept as they were set while no ancestor is turned.</summary>
    public Vector3 Euler
    {
        get => ParentRotation.IsIdentity ? LocalEuler : Angles.ToEuler(Rotation);
        set
        {
            if (ParentRotation.IsIdentity) LocalEuler = value;
            else Rotation = Angles.FromEuler(value);
        }
    }

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);
    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    /// <summary>
    /// The leftmost matrix acts first: with scale 2, position (10, 0, 0), no turn and no parent,
    /// local (1, 0, 0) lands at (12, 0, 0).
    /// </summary>
    public Matrix4x4 WorldMatrix => worldMatrix ??=
        Matrix4x4.CreateScale(localScale) * Matrix4x4.CreateFromQuaternion(localRotation) * Matrix4x4.CreateTranslation(localPosition)
        * (Parent?.WorldMatrix ?? Matrix4x4.Identity);

    private Quaternion ParentRotation => Parent?.Rotation ?? Quaternion.Identity;
    /// <summary>
    /// Without an inverse, as with a zero scale, points pass through unchanged.
    /// </summary>
    private Matrix4x4 InverseWorldMatrix => Matrix4x4.Invert(WorldMatrix, out var inverse) ? inverse : Matrix4x4.Identity;

    public Vector3 ToWorldPoint(Vector3 local) => Vector3.Transform(local, WorldMatrix);
    public Vector3 ToLocalPoint(Vector3 world) => Vector3.Transform(world, InverseWorldMatrix);
    public Vector3 ToWorldVector(Vector3 local) => Vector3.TransformNormal(local, WorldMatrix);
    public Vector3 ToLocalVector(Vector3 world) => Vector3.TransformNormal(world, InverseWorldMatrix);

    /// <summary>Turns the object's +z towards a world point, upright.</summary>
    public void LookAt(Vector3 point) => Euler = Angles.Towards(point - Position);

    private void SetWorldMatrix(Matrix4x4 world)
    {
        var local = Parent == null ? world : world * Parent.InverseWorldMatrix;
        // A matrix that cannot be split leaves the local values as they were.
        if (!Matrix4x4.Decompose(local, out var scale, out var rotation, out var position)) return;
        (LocalScale, LocalRotation, LocalPosition) = (scale, rotation, position);
    }

    private void Moved()
    {
        // Must finish for the whole subtree first, since a component being told may read any
        // descendant's world matrix.
        Forget();
        TellMoved();
    }

    private void Forget()
    {
        worldMatrix = null;
        foreach (var child in children) child.Forget();
    }

    private void TellMoved()
    {
        Tell(static c => c.OnPlacementChanged());
        // By index, because a told component may change the child list, which would make a foreach
        // throw.
        for (int i = 0; i < children.Count; i++) children[i].TellMoved();
    }
}
