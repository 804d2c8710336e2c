// The sea of the world's map. Round every coast lies a strip that sinks away from it, so that of two coasts the nearer
// one is seen.
#include "frame.glsl"
#include "objects.glsl"
#include "map.glsl"

out vec3 at;  // its place on the map, and how far from the coast

void main() {
  float reach = Shallows();
  vec3 place = vec3(vertexPosition.xy + vertexNormal.xy * vertexUv.x * reach, vertexUv.x * reach * 0.6);
  at = vec3(place.xy, vertexUv.x);
  gl_Position = toClip * vec4(place, 1.0);
}
