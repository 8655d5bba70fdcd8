#include "table.glsl"
#include "detail.glsl"

uniform sampler2D matcap;
uniform sampler2D map;
uniform vec4 firstTone;
uniform vec3 secondTone;
uniform vec3 shade;
uniform vec3 finish; // x contrast and y relief of the pattern, z how much neighbours differ
uniform vec3 backdrop;
uniform float lighting;
uniform float showsMap;

in vec4 facingAndOcclusion;
in vec4 detailAndBlend;
in vec4 paint;
in vec2 uv;
flat in vec2 rowAndShade;
#ifdef GLASS
in float isCut; // a face between two parts of one organ
#endif
out vec4 result;

const float MatcapRange = 1.25;
const vec3 Luminance = vec3(0.30, 0.55, 0.15);

vec3 surfaceColor(float height)
{
    // The pattern frays the border between the tones, as fibres of different lengths do. Flesh turns to sinew fibre by fibre.
    float blend = detailAndBlend.w;
    float fleshy = smoothstep(0.18, 0.26, finish.x);
    blend = clamp(blend - height * mix(finish.x * 3.0, 1.8, fleshy) * blend * (1.0 - blend), 0.0, 1.0);
    blend = mix(blend, smoothstep(0.2, 0.8, blend), fleshy);

    vec3 color = mix(firstTone.rgb * (1.0 + rowAndShade.y * finish.z * vec3(0.85, 1.1, 1.15)), secondTone, blend);
#ifdef DECORATED
    color = color * (1.0 - paint.a) + paint.rgb;
    vec4 drawn = texture(map, uv);
    color = mix(color, drawn.rgb, drawn.a * showsMap);
#endif
    vec3 depthOfColor = mix(1.25 - shade, vec3(0.35), blend);
    return color * (1.0 + height * finish.x * depthOfColor);
}

void main()
{
    vec3 normal = normalize(facingAndOcclusion.xyz) * (gl_FrontFacing ? 1.0 : -1.0);
    float facing = abs(normal.z);
    float rim = (1.0 - facing) * (1.0 - facing);

    vec3 detail = detailAt(detailAndBlend.xyz);
    normal.xy -= detail.xy * (finish.y * facing * (1.0 - 0.6 * detailAndBlend.w));
    vec4 lit = texture(matcap, normalize(normal).xy * 0.5 + 0.5);

    // A tint is read as brightness, hue and strength. The hue replaces the colour and keeps the shading:
    // multiplied in, it would turn a surface of the opposite colour black.
    vec4 tint = tableEntry(rowAndShade.x, TintColumn);
    float brightness = max(tint.r, max(tint.g, tint.b));
    float grey = min(tint.r, min(tint.g, tint.b));
    float strength = (brightness - grey) / max(brightness, 0.001);
    vec3 hue = mix(vec3(1.0), (tint.rgb - grey) / max(brightness - grey, 0.001), 0.3 + 0.7 * strength);
    float rest = 1.0 - strength;

    // What is tinted shines by itself, whether a light reaches it or not.
    float key = max(lighting, strength);
    float open = max(facingAndOcclusion.w, 0.0);
    vec3 light = lit.rgb * (MatcapRange * (0.85 + 0.15 * key)) * mix(shade * shade * 1.15, vec3(1.0), open)
        * (1.0 + min(facingAndOcclusion.w, 0.0));

    // A tendon in the shade stays pale instead of taking the red of its muscle.
    float sinew = clamp(detailAndBlend.w, 0.0, 1.0) * smoothstep(0.7, 0.8, secondTone.b);
    light = mix(light, mix(light.r, 1.0, 0.22) * vec3(1.05, 1.02, 0.99), sinew);
    float highlight = lit.a * key * open;
    vec3 own = surfaceColor(detail.z);

    float level = dot(light, Luminance);
    float shading = level * (0.62 + 0.26 * level + detail.z * finish.x * 0.6);
    vec3 marked = mix(hue * hue, hue, level) * (shading + 0.04) + 0.20 * shading * shading + (hue * 0.5 + 0.2) * rim * rim;
    vec3 color = mix(own * light, marked, 0.94 * (1.0 - rest * rest * rest));
    color = (color + highlight * (1.0 - 0.55 * color)) * brightness;

#ifdef GLASS
    // Glass is clear where it is looked through and dense at its rim, and its highlights stay.
    float alpha = tint.a * firstTone.a;
    float clear = alpha * alpha * alpha;
    float edge = smoothstep(0.0, 0.55, rim);
    float cover = mix(mix(clear, alpha, 0.2 + 0.55 * strength), alpha * (2.0 - alpha), edge);

    // The rim shines against a dark backdrop and is drawn darker against a light one.
    vec3 outline = mix(mix(own, vec3(0.92, 0.96, 1.0), 0.45), own * 0.58, smoothstep(0.55, 0.8, dot(backdrop, Luminance)));
    outline = mix(outline, hue * 0.85 + 0.1, 1.0 - rest * rest);
    color = mix(color, outline * brightness, (0.35 + 0.65 * edge) * min((1.0 - alpha) * 1.7, 1.0));
    cover *= gl_FrontFacing ? 1.0 : tint.a * tint.a * tint.a;
    float glint = highlight * (1.0 - cover) * (gl_FrontFacing ? 0.7 : 0.0) * tint.a * brightness;
    result = vec4(color * cover + glint, cover + glint * 0.6) * (1.0 - isCut);
#else
    // Alpha holds how far the point is from glowing; the bloom pass reads it. From 0.64 up it is the highlight of what has no tint.
    float glow = strength * (0.5 + 0.5 * rim);
    result = vec4(color, 1.0 - (glow > 0.36 ? glow : strength > 0.0 ? 0.0 : highlight * 0.35));
#endif
}
