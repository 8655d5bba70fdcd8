// One step of the blur, down or up: four smooth look-ups around the point. With BRIGHT it keeps only what shines.
uniform sampler2D source;
uniform vec2 spread;
uniform vec2 thresholdAndKnee;
uniform float weight;

in vec2 uv;
out vec4 result;

vec3 lightAt(vec2 point)
{
    vec4 texel = texture(source, point);
#ifdef BRIGHT
    // The picture stops at white; its alpha says how much brighter a point really is.
    float gain = 1.0 + (1.0 - texel.a) * 4.0;
    float peak = max(texel.r, max(texel.g, texel.b)) * gain;
    float over = peak - thresholdAndKnee.x;
    float knee = thresholdAndKnee.x * thresholdAndKnee.y + 0.0001;
    float soft = clamp(over + knee, 0.0, 2.0 * knee);
    return min(texel.rgb * gain * max(over, soft * soft / (4.0 * knee)) / max(peak, 0.0001), 1.0);
#else
    return texel.rgb;
#endif
}

void main()
{
    vec2 other = vec2(spread.x, -spread.y);
    vec3 mean = (lightAt(uv + spread) + lightAt(uv - spread) + lightAt(uv + other) + lightAt(uv - other)) / 4.0;
    result = vec4(mean, 1.0) * weight;
}
