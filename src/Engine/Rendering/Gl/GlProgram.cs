/*
 * Builds a program from two shader texts in the assembly's resources and sets its uniforms. The
 * constructor puts the version and the defines before each text, compiles and links, and throws
 * with GL's log if a step fails. Source pastes in included files first, because GLSL here gets one
 * finished text. Afterwards callers call Use and then Set, which finds each uniform's location
 * through a cache.
 */
using Silk.NET.OpenGL;

namespace Engine.Rendering.Gl;

/// <summary>Two of the embedded shaders, linked. Uniforms are set by name while the program is in use.</summary>
public sealed class GlProgram : IDisposable
{
    private const string Include = "#include ";

    private readonly GL gl;
    private readonly uint handle;
    private readonly Dictionary<string, int> locations = [];

    /// <summary>Each of <paramref name="defines"/> becomes a #define line at the top of both shaders.</summary>
    public GlProgram(GlDevice device, string vertexShader, string fragmentShader, params string[] defines)
    {
        gl = device.Gl;
        handle = gl.CreateProgram();
        // GLSL wants #version before everything else but comments and blanks, so the defines
        // follow it and the shader files must not bring a version line of their own. "BRIGHT"
        // becomes "#define BRIGHT".
        string header = "#version 330 core\n" + string.Concat(defines.Select(define => $"#define {define}\n"));
        Attach(ShaderType.VertexShader, vertexShader, header);
        Attach(ShaderType.FragmentShader, fragmentShader, header);
        gl.LinkProgram(handle);
        if (gl.GetProgram(handle, ProgramPropertyARB.LinkStatus) == 0)
            throw new InvalidOperationException($"{vertexShader} and {fragmentShader} do not link: {gl.GetProgramInfoLog(handle)}");
    }

    public void Use() => gl.UseProgram(handle);

    public void Set(string name, int value) => gl.Uniform1(Find(name), value);

    public void Set(string name, float value) => gl.Uniform1(Find(name), value);

    public void Set(string name, Vector2 value) => gl.Uniform2(Find(name), value.X, value.Y);

    public void Set(string name, Vector3 value) => gl.Uniform3(Find(name), value.X, value.Y, value.Z);

    public void Set(string name, Vector4 value) => gl.Uniform4(Find(name), value.X, value.Y, value.Z, value.W);

    public void Set(string name, Color value) => gl.Uniform4(Find(name), value.R, value.G, value.B, value.A);

    /// <summary>In the shader the matrix stands to the left of the vector.</summary>
    public void Set(string name, in Matrix4x4 value) => gl.UniformMatrix4(Find(name), 1, false, in value.M11);

    public void Set(string name, GlTexture texture, int unit)
    {
        // The sampler uniform holds the number of the unit, not the texture, so textures used in
        // the same draw need different units.
        texture.Bind(unit);
        Set(name, unit);
    }

    public void Dispose() => gl.DeleteProgram(handle);

    private int Find(string name)
    {
        // A name the linked program does not use gives -1, which is cached like any other; GL
        // ignores a uniform set at -1, so such a Set does nothing.
        if (!locations.TryGetValue(name, out int location))
            locations[name] = location = gl.GetUniformLocation(handle, name);
        return location;
    }

    private void Attach(ShaderType type, string file, string header)
    {
        uint shader = gl.CreateShader(type);
        gl.ShaderSource(shader, header + Source(file));
        gl.CompileShader(shader);
        if (gl.GetShader(shader, ShaderParameterName.CompileStatus) == 0)
            throw new InvalidOperationException($"{file} does not compile: {gl.GetShaderInfoLog(shader)}");
        gl.AttachShader(handle, shader);
        // GL just marks an attached shader for deletion, so it lives on until the program is
        // deleted.
        gl.DeleteShader(shader);
    }

    private static string Source(string file)
    {
        using var reader = new StreamReader(typeof(GlProgram).Assembly.GetManifestResourceStream("shaders/" + file)
            ?? throw new InvalidOperationException($"There is no shader {file}."));
        // A line such as #include "light.glsl" is replaced by that file's text, whose own includes
        // are resolved the same way. The directive must start the line, and files must not include
        // each other in a circle, or the recursion would not end. '\r' is trimmed so that Windows
        // line ends do not spoil the name.
        IEnumerable<string> lines = reader.ReadToEnd().Split('\n')
            .Select(line => line.StartsWith(Include, StringComparison.Ordinal) ? Source(line[Include.Length..].Trim('"', '\r')) : line);
        return string.Join('\n', lines);
    }
}
