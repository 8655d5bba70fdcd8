uniform vec3 density; // features per unit of the detail coordinates
uniform vec2 pattern; // x 1 for ridges, y how strong each finer layer is against the one before
uniform vec2 slide;   // in features
uniform int layers;

// Smooth noise in -1..1 (w) with its slope (xyz). Arithmetic alone, which software GL does far faster than look-ups.
vec4 noise(vec3 point)
{
    vec3 cell = floor(point);
    vec3 within = point - cell;
    vec3 ease = within * within * (3.0 - 2.0 * within);
    vec3 easeSlope = 6.0 * within * (1.0 - within);

    const ivec3 Step = ivec3(374761393, 668265263, 1274126177);
    ivec3 scaled = ivec3(cell) * Step;
    ivec4 near = scaled.x + scaled.y + scaled.z + ivec4(0, Step.x, Step.y, Step.x + Step.y);
    ivec4 far = near + Step.z;
    vec4 front = vec4((near ^ (near >> 13)) * near) / 2147483648.0;
    vec4 back = vec4((far ^ (far >> 13)) * far) / 2147483648.0;

    vec4 rise = back - front;
    vec4 square = front + rise * ease.z;
    vec2 edge = mix(square.xy, square.zw, ease.y);
    vec2 edgeRise = square.zw - square.xy;
    vec2 depthRise = mix(rise.xy, rise.zw, ease.y);
    vec3 slope = vec3(edge.y - edge.x, mix(edgeRise.x, edgeRise.y, ease.x), mix(depthRise.x, depthRise.y, ease.x));
    return vec4(slope * easeSlope, mix(edge.x, edge.y, ease.x));
}

// The look's pattern: its tilt on the screen (xy) and its height (z). Layers finer than a pixel fade out.
vec3 detailAt(vec3 coordinates)
{
    // Askew, so that the noise's lattice lines up with no axis of the model and with no other layer.
    const mat3 Turn = mat3(0.36, 0.48, -0.80, -0.80, 0.60, 0.00, 0.48, 0.64, 0.60);
    const float Finer = 2.7;

    vec3 point = Turn * (coordinates * density + vec3(slide, 0.0));
    vec3 across = dFdx(point);
    vec3 up = dFdy(point);
    float footprint = sqrt(max(max(dot(across, across), dot(up, up)), 1e-12));
    across /= footprint;
    up /= footprint;

    vec3 sum = vec3(0.0);
    float strength = 1.0;
    for (int layer = 0; layer < layers && footprint < 0.8; layer++)
    {
        vec4 wave = noise(point);
        float crease = sqrt(wave.w * wave.w + 0.004 + footprint * footprint * 0.25);
        vec4 ridge = vec4(wave.xyz * (wave.w / crease) * (2.6 - 2.2 * crease), crease * (2.6 - 1.1 * crease) - 0.8 - footprint * 0.3);
        wave = mix(wave, ridge, pattern.x);
        sum += vec3(dot(wave.xyz, across), dot(wave.xyz, up), wave.w) * strength * clamp(2.0 - footprint * 2.5, 0.0, 1.0);

        point = Turn * point * Finer;
        across = Turn * across;
        up = Turn * up;
        footprint *= Finer;
        strength *= pattern.y;
    }
    return sum;
}
