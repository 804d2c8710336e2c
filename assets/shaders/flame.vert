// The flame stands upright behind the ball, which is its object, and faces the camera.
#include "frame.glsl"
#include "objects.glsl"

out vec2 at;  // relative to the ball, which has the radius 1
flat out float opacity;

void main() {
  float radius = length(axisX);
  vec3 back = normalize(eye - origin), side = normalize(cross(back, vec3(0.0, 1.0, 0.0)));
  vec3 corner = side * ((vertexUv.x - 0.5) * 5.1 * radius) + vec3(0.0, (vertexUv.y * 9.3 - 2.4) * radius, 0.0);
  at = vec2((vertexUv.x - 0.5) * 4.4, vertexUv.y * 6.6 - 1.7);
  opacity = numbers.y;
  gl_Position = toClip * vec4(origin + corner + back * 3.0, 1.0);
}
