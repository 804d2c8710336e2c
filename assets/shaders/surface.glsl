// The data from surface.vert, and the last step for each surface.
#include "frame.glsl"
#ifdef CALM  // a faster program for the time without fever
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

// Converts light to a colour on the screen. Deep objects blend into the sky behind them. The sky's alpha is the share
// of the cloud rows that cover this pixel: the more rows, the smaller the depth at which clouds hide objects.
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
