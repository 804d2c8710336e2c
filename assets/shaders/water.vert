// The sea: a wide grid, with waves at its vertices.
#include "frame.glsl"
#include "vignette.glsl"
#include "ground.glsl"
#include "objects.glsl"

out vec2 under;  // the place in the ground's picture
out float wave;
out vec2 glint;  // short lines of light appear between whole numbers
out float corner;  // how much the corners are darkened
flat out vec3 deep;

void main() {
  vec3 place = origin + mat3(axisX, axisY, axisZ) * vertexPosition;
  under = OnGround(RayThrough(place));
  wave = (sin(place.x * 1.7 - place.z * 0.9 + seconds) + sin(place.z * 2.3 + place.x * 1.1 - seconds * 1.3)) * 0.05;
  glint = place.xz * vec2(0.55, -1.3);
  glint.x += sin(glint.y * 1.3 + seconds) * 0.25;
  deep = mix(firstColor.rgb, secondColor.rgb, numbers.x);
  gl_Position = toClip * vec4(place, 1.0);
  corner = Corner(gl_Position.xy / gl_Position.w * 0.5 + 0.5);
}
