// Small things on the map that shine: tokens, which their objects paint, and chests.
#include "frame.glsl"
#include "ground.glsl"
#include "objects.glsl"

out vec3 place;  // in the world
out vec3 normal;
out vec4 paint;  // and how much it shines
out vec2 ray;  // of the sun

void main() {
  place = origin + mat3(axisX, axisY, axisZ) * vertexPosition;
  normal = axisX * (vertexNormal.x / dot(axisX, axisX)) + axisY * (vertexNormal.y / dot(axisY, axisY)) +
           axisZ * (vertexNormal.z / dot(axisZ, axisZ));
  vec3 paints[4] = vec3[](vertexColor.rgb, firstColor.rgb, secondColor.rgb, mix(secondColor.rgb, vec3(1.0), 0.18));
  paint = vec4(paints[int(vertexUv.y + 0.5)], vertexColor.a);
  ray = RayThrough(place);
  gl_Position = toClip * vec4(place, 1.0);
}
