// What corners of things on the map hand on. The light is as smooth as they are, so that only its shadows need a look at
// each pixel.
#include "vignette.glsl"
out vec3 shaded;   // in the shadow
out vec3 sunny;    // what the sun adds to that
out vec4 ray;      // of the sun
out vec2 reached;  // the height; how much the sun reaches it

// How well the surface mirrors the sun to the eye.
float Facing(vec3 place, vec3 n) { return dot(n, normalize(light + normalize(eye - place))); }

void Light(vec3 place, vec3 n, vec3 paint) {
  vec3 view = normalize(eye - place), base = paint * paint;
  gl_Position = toClip * vec4(place, 1.0);
  vec3 corner = Vignette(vec3(1.0), gl_Position.xy / gl_Position.w * 0.5 + 0.5);
  corner *= corner;  // as all colours here
  shaded = (base * shade + FromSky(base, n, view)) * corner;
  sunny = base * (sunColor - shade) * corner;
  ray = SunRay(place);
  reached = vec2(place.y, Wrapped(n));
}
