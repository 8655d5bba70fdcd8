// One quad of the UI. `axes` and `origin` take the quad's own pixels to the screen's.
uniform vec4 axes;
uniform vec2 origin;
uniform vec2 size;
uniform float margin;
uniform vec2 screen;

out vec2 local;

void main()
{
    local = vec2(gl_VertexID & 1, gl_VertexID >> 1) * (size + 2.0 * margin) - margin;
    vec2 pixel = origin + axes.xy * local.x + axes.zw * local.y;
    gl_Position = vec4(pixel / screen * 2.0 - 1.0, 0.0, 1.0);
}
