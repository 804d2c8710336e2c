// Islands and all that stands on them. Corners bring their own paint; the material tints those of three kinds.
#include "frame.glsl"
#include "ground.glsl"
#include "objects.glsl"

out vec3 place;  // in the world
out vec3 normal;
out vec4 paint;  // and how much it shines
out float edge;  // how far it is to the rim of a top with an inlay
out vec2 under;  // where it lies on the picture of the ground
flat out vec4 first, second, settings;

void main() {
  place = origin + mat3(axisX, axisY, axisZ) * vertexPosition;
  normal = axisX * (vertexNormal.x / dot(axisX, axisX)) + axisY * (vertexNormal.y / dot(axisY, axisY)) +
           axisZ * (vertexNormal.z / dot(axisZ, axisZ));
  vec3 tints[4] = vec3[](vec3(1.0), firstColor.rgb, secondColor.rgb, thirdColor.rgb);
  paint = vec4(vertexColor.rgb * tints[int(vertexUv.y + 0.5)], vertexColor.a);
  edge = vertexUv.x;
  under = OnGround(place);
  first = firstColor;
  second = secondColor;
  settings = numbers;
  gl_Position = toClip * vec4(place, 1.0);
}
