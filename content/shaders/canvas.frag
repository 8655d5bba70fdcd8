// A rounded box: filled, textured (TEXTURED) or as its own shadow (SHADOW). A PLAIN one has no shape but its
// rectangle, which spares software GL most of the work. Colours are premultiplied.
uniform vec2 size;
uniform vec4 radii;
uniform vec4 fill;
uniform vec4 fillEnd;
uniform vec2 gradient;
uniform vec4 border;
uniform float borderWidth;
uniform vec2 shadow;
uniform sampler2D source;
uniform vec4 sourceArea;
uniform vec4 maskArea;
uniform vec4 maskRadii;

in vec2 local;
out vec4 color;

// Corners run clockwise from the top left; negative is inside.
float distanceToBox(vec2 point, vec2 extent, vec4 corners)
{
    vec2 fromCenter = point - extent * 0.5;
    vec2 side = fromCenter.x < 0.0 ? corners.xw : corners.yz;
    float radius = fromCenter.y > 0.0 ? side.x : side.y;
    vec2 beyond = abs(fromCenter) - extent * 0.5 + radius;
    return min(max(beyond.x, beyond.y), 0.0) + length(max(beyond, 0.0)) - radius;
}

float covered(float edge) { return clamp(0.5 - edge, 0.0, 1.0); }

void main()
{
    float edge = distanceToBox(local, size, radii);
#ifdef SHADOW
    // Nothing below the box itself, or a see-through panel would look dirty.
    float away = distanceToBox(local + vec2(0.0, shadow.y), size, radii);
    float strength = 1.0 - smoothstep(-shadow.x, shadow.x, away);
    color = fill * strength * (0.4 + 0.6 * strength) * (1.0 - covered(edge + 0.5));
#else
    vec2 share = local / size;
#ifdef TEXTURED
    color = fill * texture(source, mix(sourceArea.xy, sourceArea.zw, share), -0.5);
#else
    color = mix(fill, fillEnd, dot(vec2(share.x, 1.0 - share.y), gradient));
#endif
#ifndef PLAIN
    vec4 rim = border * (1.0 - covered(edge + borderWidth));
    color = (rim + color * (1.0 - rim.a)) * covered(edge);
#endif
#endif
#ifndef PLAIN
    if (maskArea.z > 0.0)
        color *= covered(distanceToBox(gl_FragCoord.xy - maskArea.xy, maskArea.zw, maskRadii));
#endif
}
