// Islands and all objects on them. Vertices have their own colours. The material tints three kinds of them, and gilds
// the levels of each island that the player has reached.
#include "frame.glsl"
#include "ground.glsl"
#include "land.glsl"
#include "sunny.glsl"
#include "shine.glsl"
#include "objects.glsl"

void main() {
  vec3 place = origin + mat3(axisX, axisY, axisZ) * vertexPosition;
  int tint = int(vertexUv.y + 0.5);
  place.x += step(1.5, vertexUv.y) * max(place.y - 0.3, 0.0) * 0.025 * sin(seconds * 1.6 + place.x + place.z);  // wind
  vec3 n = normalize(axisX * vertexNormal.x + axisY * vertexNormal.y + axisZ * vertexNormal.z);
  vec3 tints[5] = vec3[](vec3(1.0), firstColor.rgb, secondColor.rgb, thirdColor.rgb, vec3(1.0));
  vec3 own = tint == 4 ? mix(vec3(1.0, 0.70, 0.12), vertexColor.rgb, numbers.a) : vertexColor.rgb;
  Light(place, n, mix(own * tints[tint], numbers.rgb, 0.2 * vertexUv.x));
  // Glints depend on the sunlight, because they appear only in it.
  sunny += vertexColor.a * Shine(max(Facing(place, n), 0.0)) / max(Bright(reached.y), 0.1);
}
