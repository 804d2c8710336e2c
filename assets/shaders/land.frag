#include "frame.glsl"
#include "ground.glsl"
#include "land.glsl"
in vec3 shaded, sunny;
in vec4 ray;
in vec2 reached;
out vec4 result;

void main() { result = vec4(sqrt(shaded + sunny * Bright(reached.y * Sunlit(ray, reached.x))), 1.0); }
