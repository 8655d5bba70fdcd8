/*
 * Merges the meshes of the given renderers into one vertex and one index buffer, and draws them
 * into a target of its own. The constructor copies positions in world space, so what moves
 * afterwards does not move here; Draw needs only a camera. The GL objects belong to the instance
 * and live until Dispose, and the constructor, Draw and Dispose all need the GL context of
 * Graphics.Device.
 */
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Bench;

/// <summary>
/// The yardstick: the same triangles from one buffer in one call, with a depth test, back faces dropped and the
/// plainest light. It shares no drawing code with the renderer.
/// </summary>
internal sealed unsafe class BareDraw : IDisposable
{
    private const string VertexShader = """
        #version 330 core
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec3 normalIn;
        uniform mat4 toClip;
        out vec3 normal;
        void main() { gl_Position = toClip * vec4(position, 1.0); normal = normalIn; }
        """;

    private const string FragmentShader = """
        #version 330 core
        in vec3 normal;
        out vec4 result;
        void main() { result = vec4(vec3(0.5 + 0.5 * dot(normalize(normal), vec3(-0.5, 0.6, -0.6))), 1.0); }
        """;

    private readonly GlDevice device = Graphics.Device;
    private readonly GL gl = Graphics.Device.Gl;
    private readonly GlTarget target = new(Graphics.Device, Screen.Width, Screen.Height, hasDepth: true);
    private readonly uint program, layout, vertexBuffer, indexBuffer;

    public BareDraw(IEnumerable<Renderer> renderers)
    {
        // Software GL sorts the triangles of one call into tens of megabytes. Until it has seen a block this large, the GNU C library
        // gives those back after every draw, and fetching them anew would make the yardstick several times too slow.
        NativeMemory.Free(NativeMemory.Alloc(31 << 20));

        List<Vector3> vertices = [];
        List<int> indices = [];
        foreach (Renderer renderer in renderers)
        {
            // The list holds two entries for a vertex, position and normal, so half its length is
            // the number of vertices so far. It must be taken before this mesh is added: after a
            // first mesh of 100 vertices the list has 200 entries, and index 5 of the next mesh
            // becomes 105.
            int first = vertices.Count / 2;
            foreach (PackedVertex vertex in renderer.Mesh!.Vertices)
                vertices.AddRange([renderer.Object.ToWorldPoint(vertex.Position), vertex.Normal]);
            foreach (int index in renderer.Mesh.Triangles)
                indices.Add(first + index);
        }
        Triangles = indices.Count / 3;

        // The vertex array is bound first because it records the index buffer and the attributes
        // that are set while it is bound. Draw then has to bind nothing but this array.
        gl.BindVertexArray(layout = gl.GenVertexArray());
        vertexBuffer = Fill(BufferTargetARB.ArrayBuffer, vertices);
        indexBuffer = Fill(BufferTargetARB.ElementArrayBuffer, indices);
        for (uint attribute = 0; attribute < 2; attribute++)
        {
            gl.EnableVertexAttribArray(attribute);
            // A vertex takes 24 bytes, two vectors of three floats: the position starts at byte 0,
            // the normal at byte 12. The call reads from the array buffer that Fill left bound.
            gl.VertexAttribPointer(attribute, 3, VertexAttribPointerType.Float, false, 24, (void*)(attribute * 12));
        }

        // Attach uses this field, so the program must exist before the shaders are added, and both
        // must be attached before it is linked.
        program = gl.CreateProgram();
        Attach(ShaderType.VertexShader, VertexShader);
        Attach(ShaderType.FragmentShader, FragmentShader);
        gl.LinkProgram(program);
    }

    public int Triangles { get; }

    public void Draw(Camera camera)
    {
        SceneObject eye = camera.Object;
        // The view comes first in the product because these matrices multiply row vectors from the
        // right.
        Matrix4x4 toClip = Matrix4x4.CreateLookToLeftHanded(eye.Position, eye.Forward, eye.Up)
            * Matrix4x4.CreatePerspectiveFieldOfViewLeftHanded(float.DegreesToRadians(camera.FieldOfView), camera.Aspect, 1, 100);
        target.Bind();
        device.Clear(Color.White);
        device.Apply(new DrawState(Depth: DepthMode.TestAndWrite, CullBackFaces: true));
        gl.UseProgram(program);
        // Sent without transposing: GL reads the rows in memory as columns, which is what the
        // shader needs to put the matrix before the vector.
        gl.UniformMatrix4(gl.GetUniformLocation(program, "toClip"), 1, false, in toClip.M11);
        gl.BindVertexArray(layout);
        // Counts indices, not triangles. With an index buffer bound, the null pointer means an
        // offset of zero into it.
        gl.DrawElements(PrimitiveType.Triangles, (uint)Triangles * 3, DrawElementsType.UnsignedInt, null);
    }

    public void Dispose()
    {
        gl.DeleteProgram(program);
        gl.DeleteVertexArray(layout);
        gl.DeleteBuffers([vertexBuffer, indexBuffer]);
        target.Dispose();
    }

    /// <summary>
    /// Leaves the new buffer bound to its target, which the constructor relies on.
    /// </summary>
    private uint Fill<T>(BufferTargetARB kind, List<T> items) where T : unmanaged
    {
        uint buffer = gl.GenBuffer();
        gl.BindBuffer(kind, buffer);
        gl.BufferData<T>(kind, items.ToArray(), BufferUsageARB.StaticDraw);
        return buffer;
    }

    private void Attach(ShaderType type, string source)
    {
        uint shader = gl.CreateShader(type);
        gl.ShaderSource(shader, source);
        gl.CompileShader(shader);
        gl.AttachShader(program, shader);
        // An attached shader is only marked here. GL frees it when the program is deleted, so
        // Dispose need not know of it.
        gl.DeleteShader(shader);
    }
}
