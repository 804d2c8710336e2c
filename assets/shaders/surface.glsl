// What surface.vert hands on, and how a surface ends on the screen.
#include "frame.glsl"
#ifdef CALM  // a program for the time without fever, which spares its arithmetic
#define fever 0.0
#endif
#include "below.glsl"
#include "vignette.glsl"
in vec3 place, local, normal;
in vec2 uv;
in vec4 tint;
flat in vec4 lit, shaded, highlight, settings;
out vec4 result;

uniform sampler2D sky;

// From light to the screen. What lies deep melts into the sky behind it; the alpha of the sky counts the rows of clouds
// there, and the more there are, the less deep they hide things.
void Show(vec3 light, float melted) {
  vec3 color = sqrt(light);
  color = mix(color, vec3(1.0), clamp((max(color.r, max(color.g, color.b)) - 1.0) * 0.35, 0.0, 0.6));
  vec2 at = gl_FragCoord.xy / screen;
  vec4 behind = texture(sky, at);
  float depth = height - place.y;
  float hidden = smoothstep(1.0, 90.0, depth) * fog;
  float reach = 82.0 - 45.0 * behind.a;
  hidden = max(hidden, 0.86 * clouds * smoothstep(reach - 5.0, reach + 7.0, depth) * smoothstep(0.1, 0.3, behind.a));
  result = vec4(mix(Vignette(color, at), behind.rgb, max(hidden, melted)), 1.0) * settings.y;
}
