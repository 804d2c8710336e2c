#include "frame.glsl"
#include "ground.glsl"
#include "land.glsl"
in vec3 shaded;
in vec4 sunny, ray;
in vec2 reached;
out vec4 result;

void main() { result = vec4(Seen(shaded, sunny, sunny.a, ray, reached), 1.0); }
