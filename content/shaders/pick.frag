#include "table.glsl"

uniform sampler2D map;
uniform int source; // 0 the picking colour, 1 the map's own texel, 2 black

in vec2 uv;
flat in vec2 rowAndShade;
out vec4 result;

void main()
{
    ivec2 size = textureSize(map, 0);
    vec3 texel = texelFetch(map, clamp(ivec2(uv * vec2(size)), ivec2(0), size - 1), 0).rgb;
    vec3 own = tableEntry(rowAndShade.x, PickColumn).rgb;
    result = vec4(source == 0 ? own : source == 1 ? texel : vec3(0.0), 1.0);
}
