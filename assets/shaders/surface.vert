#include "frame.glsl"
#include "objects.glsl"

out vec3 place;  // in the world
out vec3 local;  // in the mesh
out vec3 normal;
out vec2 uv;
out vec4 tint;
flat out vec4 lit, shaded, highlight, settings;

void main() {
  place = origin + mat3(axisX, axisY, axisZ) * vertexPosition;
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
