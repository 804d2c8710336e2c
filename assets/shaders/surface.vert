#include "frame.glsl"
#include "below.glsl"
#include "objects.glsl"

out vec3 place;  // in the world
out vec3 local;  // in the mesh
out vec3 normal;
out vec2 uv;
out vec4 tint;
flat out vec4 lit, shaded, highlight, settings;

// Rings give way where the ball lands, with all that lies on them.
float Pressed(vec3 at) {
  vec3 way = abs(at - hit) / pressReach;
  return pressed * Below(0.0, 1.0, length(way.xz)) * Below(1.0, 2.0, way.y);
}

void main() {
  place = origin + mat3(axisX, axisY, axisZ) * vertexPosition;
  place.y -= Pressed(place);
  local = vertexPosition;
  normal = axisX * (vertexNormal.x / dot(axisX, axisX)) + axisY * (vertexNormal.y / dot(axisY, axisY)) +
           axisZ * (vertexNormal.z / dot(axisZ, axisZ));
  uv = vertexUv;
  tint = vertexColor;
  lit = firstColor;
  shaded = secondColor;
  highlight = thirdColor;
  settings = numbers;
  gl_Position = toClip * vec4(place, 1.0);
}
