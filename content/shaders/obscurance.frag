// Darkens what lies in a hollow or close behind something else. It looks at pairs of opposite points: on any plane
// their heights cancel, so no normals are needed and the facets of a coarse mesh stay invisible.
uniform sampler2D depths;
uniform sampler2D colors; // alpha tells the highlight: see surface.frag
uniform vec2 depthRange;
uniform vec4 view;        // the camera's pixels: left, bottom, right, top
uniform float pixelSlope; // the width of a pixel at distance 1
uniform int pairs;
uniform float shares;     // 1 when four of these pixels will become one
uniform float phase;      // 0..1, different in each round of a picture

out vec4 result;

const float Reach = 0.11;
const vec3 Darkest = vec3(0.36, 0.29, 0.29);
const vec2 TowardLight = vec2(-0.6, 0.8);
const mat2 GoldenTurn = mat2(-0.7373689, 0.6754903, -0.6754903, -0.7373689);

float distanceAt(vec2 pixel)
{
    float depth = texelFetch(depths, ivec2(clamp(pixel, view.xy, view.zw)), 0).r;
    return depthRange.y / (depth * 2.0 - 1.0 - depthRange.x);
}

// How much of its light a point keeps. Merely darkened, a highlight would turn into a grey patch: it goes out first.
vec3 keptIn(float shadow)
{
    vec4 seen = texelFetch(colors, ivec2(gl_FragCoord.xy), 0);
    float highlight = seen.a > 0.64 ? (1.0 - seen.a) / 0.35 : 0.0;
    vec3 own = max(seen.rgb - highlight, 0.0) / (1.0 - 0.55 * highlight);
    // What was cut off at white had been brighter, and in all flesh but fat and nerves the red more so than the green.
    vec3 cut = smoothstep(0.96, 1.0, seen.rgb);
    own = mix(own, vec3(1.0), cut * 0.6);
    own.g = mix(own.g, mix(own.b, own.r, mix(0.85, 0.5, smoothstep(0.25, 0.5, own.b))), cut.r * cut.g * (1.0 - cut.b));
    float open = max(1.0 - 2.2 * shadow, 0.0);
    vec3 duller = own + highlight * open * (1.0 - 0.55 * own);
    return mix(vec3(1.0), Darkest, shadow) * min(duller / max(seen.rgb, 0.004), 1.0);
}

void main()
{
    vec2 here = gl_FragCoord.xy;
    float own = distanceAt(here);
    float pixel = own * pixelSlope;
    float height = view.w - view.y;
    float radius = clamp(Reach / pixel, height * 0.008, height * 0.045);

    // Neighbouring pixels look in different directions; when the picture is scaled down their answers add up.
    vec2 odd = mod(floor(here), 2.0) * shares;
    float angle = (odd.x * 2.0 + odd.y + phase) * (3.1415927 / 4.0);
    float start = (odd.x + odd.y * 2.0 + phase) / 4.0;
    vec2 direction = vec2(cos(angle), sin(angle));

    float sum = 0.0;
    for (int pair = 0; pair < pairs; pair++)
    {
        float part = (float(pair) + start) / float(pairs);
        vec2 offset = round(direction * (1.5 + radius * part * (0.25 + 0.75 * part)));
        float span = length(offset) * pixel;
        vec2 rise = own - vec2(distanceAt(here + offset), distanceAt(here - offset));
        vec2 sine = rise * inversesqrt(rise * rise + span * span);

        // What is far in front casts only a faint shadow, and most of it away from the light.
        float gap = max(rise.x, rise.y) / (radius * pixel * 1.2);
        float toward = dot(direction, TowardLight) * (rise.x > rise.y ? 1.0 : -1.0);
        sum += clamp(sine.x + sine.y - 0.14, 0.0, 1.1) * (0.05 + 0.95 / (1.0 + gap * gap)) * (1.0 + 0.45 * toward);
        direction = GoldenTurn * direction;
    }
    float hidden = sum / float(pairs) * 1.9;
    result = vec4(keptIn(hidden / (1.0 + 0.55 * hidden)), 1.0);
}
