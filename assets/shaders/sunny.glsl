// Light that vertices of the map's objects pass on. It is as smooth as the objects, so that only shadows need work for
// each pixel.
#include "vignette.glsl"
out vec3 shaded;  // colour in the shadow
out vec3 sunny;  // additional colour in the sun
out vec4 ray;      // of the sun
out vec2 reached;  // the height; how much sun reaches it

// How well the surface reflects the sun to the eye.
float Facing(vec3 place, vec3 n) { return dot(n, normalize(light + normalize(eye - place))); }

void Light(vec3 place, vec3 n, vec3 paint) {
  vec3 view = normalize(eye - place), base = paint * paint;
  gl_Position = toClip * vec4(place, 1.0);
  vec3 corner = Vignette(vec3(1.0), gl_Position.xy / gl_Position.w * 0.5 + 0.5);
  corner *= corner;  // squared, like all colours here
  shaded = (base * shade + FromSky(base, n, view)) * corner;
  sunny = base * (sunColor - shade) * corner;
  ray = SunRay(place);
  reached = vec2(place.y, Wrapped(n));
}
