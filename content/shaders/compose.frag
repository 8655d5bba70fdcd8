// The finished picture: the scene, scaled down by the smooth look-up where it was drawn larger, under its bloom.
uniform sampler2D scene;
uniform sampler2D bloom;
uniform float intensity;
uniform float weight;

in vec2 uv;
out vec4 result;

void main()
{
    vec3 color = texture(scene, uv).rgb;

    // Mostly around what shines, little on it, so that it keeps its shading.
    float room = max(1.0 - 1.3 * max(color.r, max(color.g, color.b)), 0.06);
    result = vec4(color + texture(bloom, uv).rgb * intensity * room, 1.0) * weight;
}
