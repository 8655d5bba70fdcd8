layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normalAndOcclusion;
layout(location = 2) in vec4 paintIn;
layout(location = 3) in vec4 detailAndBlendIn;
layout(location = 4) in vec2 uvIn;
layout(location = 5) in vec2 rowAndSeed;

uniform mat4 modelView;
uniform mat4 normalView;
uniform vec4 lens;       // scale and shift of x and y
uniform vec2 depthRange; // depth = x + y / distance

out vec4 facingAndOcclusion;
out vec4 detailAndBlend;
out vec4 paint;
out vec2 uv;
flat out vec2 rowAndShade;
#ifdef GLASS
out float isCut;
#endif

// Occlusion is negative on the inside of a room. While that is closed it stays so, and the point is darker than any shadow.
uniform float isRoomClosed;
const float DarknessIndoors = 0.55;

// Surfaces that coincide would flicker, so each mesh is moved in depth by a fixed amount of its own.
uniform float largestBias;

void main()
{
    vec3 seen = (modelView * vec4(position, 1.0)).xyz;
    float nearness = 1.0 / max(seen.z, 0.01);
    float seed = rowAndSeed.y * (2.0 / 65535.0) - 1.0;
    float depth = depthRange.x * seen.z + depthRange.y * (1.0 + seed * largestBias * min(nearness, 4.0));
    gl_Position = vec4(seen.xy * lens.xy + seen.z * lens.zw, depth, seen.z);

    // The normal as seen along the ray to this vertex, z toward the eye: rims stay on outlines at the screen's edge too.
    vec3 normal = mat3(normalView) * normalAndOcclusion.xyz;
    vec2 slant = clamp(seen.xy * nearness, -1.0, 1.0);
    facingAndOcclusion = vec4(normal.xy - slant * normal.z, -normal.z - dot(slant, normal.xy),
        normalAndOcclusion.w < 0.0 && isRoomClosed > 0.0 ? -DarknessIndoors : abs(normalAndOcclusion.w));

    // The pattern's place comes as a root with its sign. A negative blend marks a face between two parts of one organ.
    detailAndBlend = vec4(detailAndBlendIn.xyz * abs(detailAndBlendIn.xyz), max(detailAndBlendIn.w, 0.0));
#ifdef GLASS
    isCut = detailAndBlendIn.w < 0.0 ? 1.0 : 0.0;
#endif
    paint = paintIn;
    uv = uvIn;
    rowAndShade = vec2(rowAndSeed.x, seed);
}
