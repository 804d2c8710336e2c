// Countries on the world map. Their edges and their height keep their size on the screen at any distance.
#include "frame.glsl"
#include "objects.glsl"
#include "map.glsl"

out vec4 tint;  // alpha: how much the edge faces the light
out vec3 at;  // the place on the map; z: distance from the edge, 0 to 1, or -1 on the sides
out float height01;
flat out vec4 from, to, settings;

void main() {
  float reach = length(vertexNormal.xy);
  vec2 inward = reach > 0.0 ? vertexNormal.xy / reach * min(reach, 11.0 * Pixel()) : vec2(0.0);
  vec3 place = vertexPosition + vec3(inward * max(vertexUv.x, 0.0), 0.0);
  float lifted = numbers.z * 24.0 * Pixel();
  place.z -= vertexUv.y * Thickness() + lifted + vertexNormal.z;
  place = origin + mat3(axisX, axisY, axisZ) * place;
  tint = vertexColor;
  at = vec3(place.xy, vertexUv.x);
  height01 = vertexUv.y;
  from = firstColor;
  to = secondColor;
  settings = numbers;
  gl_Position = toClip * vec4(place, 1.0);
}
