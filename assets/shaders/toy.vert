// Small shiny objects on the map: chests, and tokens, which are coloured by their objects.
#include "frame.glsl"
#include "ground.glsl"
#include "land.glsl"
#include "sunny.glsl"
#include "objects.glsl"
out vec4 facing;  // the normal; w: how well it reflects the sun
out float gloss;

void main() {
  vec3 place = origin + mat3(axisX, axisY, axisZ) * vertexPosition;
  vec3 n = normalize(axisX * (vertexNormal.x / dot(axisX, axisX)) + axisY * (vertexNormal.y / dot(axisY, axisY)) +
                     axisZ * (vertexNormal.z / dot(axisZ, axisZ)));
  vec3 paints[4] = vec3[](vertexColor.rgb, firstColor.rgb, secondColor.rgb, mix(secondColor.rgb, vec3(1.0), 0.18));
  facing = vec4(n, Facing(place, n));
  gloss = vertexColor.a;
  Light(place, n, paints[int(vertexUv.y + 0.5)]);
}
