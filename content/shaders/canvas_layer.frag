// Lays the finished UI over the scene, pixel for pixel.
uniform sampler2D layer;

out vec4 color;

void main() { color = texelFetch(layer, ivec2(gl_FragCoord.xy), 0); }
