// The sea of the world map: a strip around every coast. The strip slopes down, so that between two coasts the strip of
// the nearer coast is visible.
#include "frame.glsl"
#include "objects.glsl"
#include "map.glsl"

out vec3 at;  // the place on the map; z: distance from the coast

void main() {
  float reach = Shallows();
  vec3 place = vec3(vertexPosition.xy + vertexNormal.xy * vertexUv.x * reach, vertexUv.x * reach * 0.6);
  at = vec3(place.xy, vertexUv.x);
  gl_Position = toClip * vec4(place, 1.0);
}
