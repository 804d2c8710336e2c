// Islands and all that stands on them. Corners bring their own paint; the material tints those of three kinds, and gilds
// the levels that the player has passed. The light is as smooth as they are, so that only its shadows need a look at each
// pixel.
#include "frame.glsl"
#include "vignette.glsl"
#include "ground.glsl"
#include "land.glsl"
#include "objects.glsl"

out vec3 shaded;  // in the shadow
out vec4 sunny;   // what the sun adds to that; and what shines in it
out vec4 at;      // the sun's ray; the height; how much the sun reaches it

void main() {
  vec3 place = origin + mat3(axisX, axisY, axisZ) * vertexPosition;
  int tint = int(vertexUv.y + 0.5);
  place.x += step(1.5, vertexUv.y) * max(place.y - 0.3, 0.0) * 0.025 * sin(seconds * 1.6 + place.x + place.z);  // wind
  vec3 n = normalize(axisX * vertexNormal.x + axisY * vertexNormal.y + axisZ * vertexNormal.z);
  vec3 tints[5] = vec3[](vec3(1.0), firstColor.rgb, secondColor.rgb, thirdColor.rgb, vec3(1.0));
  vec3 own = tint == 4 ? mix(vec3(1.0, 0.70, 0.12), vertexColor.rgb, numbers.a) : vertexColor.rgb;
  vec3 paint = mix(own * tints[tint], numbers.rgb, 0.2 * vertexUv.x);
  vec3 view = normalize(eye - place), base = paint * paint;
  float shine = pow(max(dot(n, normalize(light + view)), 0.0), 12.0);
  gl_Position = toClip * vec4(place, 1.0);
  vec3 corner = Vignette(vec3(1.0), gl_Position.xy / gl_Position.w * 0.5 + 0.5);
  corner *= corner;  // as all colours here
  shaded = (base * shade + FromSky(paint, n, view)) * corner;
  float glint = 0.10 * shine + 0.55 * smoothstep(0.25, 0.75, pow(shine, 7.5));
  sunny = vec4(base * (sunColor - shade) * corner, vertexColor.a * glint);
  at = vec4(RayThrough(place), place.y, Wrapped(n));
}
