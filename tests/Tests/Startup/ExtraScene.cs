/*
 * Builds a small tree of objects under the body's root, for tests that need structures with names
 * and looks of their own. Group, Leaf and Block only grow the tree. Register hands it to the index
 * and comes last, since the tests set layers and looks before it.
 */
namespace Tests.Startup;

/// <summary>A small scene that a test hangs into the body.</summary>
internal sealed class ExtraScene(string name = "Scene")
{
    public SceneObject Root { get; } = new(name, World.Find(Main_QX.ComponentName));

    public SceneObject Group(string name, SceneObject? parent = null) => new(name, parent ?? Root);

    public SceneObject Leaf(string name, SceneObject? parent = null, Look? look = null)
    {
        var leaf = Group(name, parent);
        leaf.Add(new Renderer { Look = look ?? Look.Plain });
        return leaf;
    }

    /// <summary>A leaf that fills a box.</summary>
    public SceneObject Block(string name, Vector3 center, Vector3 size)
    {
        var leaf = Leaf(name);
        // The corners for -1, 1 and 0 lie on one diagonal. With center 0 and size 2 they are
        // (-1,-1,-1), (1,1,1) and (0,0,0): a triangle without area whose bounds are still the
        // whole box.
        Vertex Corner(float side) => new(center + side * size / 2, Vector3.UnitY);
        leaf.Get<Renderer>()!.Mesh = new Mesh(name, [Corner(-1), Corner(1), Corner(0)], [0, 1, 2]);
        return leaf;
    }

    public void Register()
    {
        Root.GetOrAdd<SceneParent>();
        XMLFunctions.Required.addExtraObjectData(Root);
        BodyHighlightManager.Required.AttachBACs("Extra: ");
    }
}
