// Draws the sky with discs and clouds, each time its look changes. `front`: draws only the clouds in
// front of the tower's foot.
#include "below.glsl"
in vec2 at;
out vec4 result;

uniform vec3 top, bottom;
uniform float fever, front, range, clouds;
uniform float turned;  // above 0: the colours lie side by side, shifted to the right by `turned` - 1.5
uniform vec2 screen;

float Random(float x) { return fract(sin(x * 127.1 + 3.7) * 43758.5453); }

// The upper edge of a row of round clouds.
float Puffs(float x, float density, float row) {
  float edge = 0.0;
  for (int k = -1; k <= 1; ++k) {
    float i = floor(x * density) + float(k);
    float middle = (i + 0.5 + (Random(i + row) - 0.5) * 0.5) / density;
    float radius = (0.42 + 0.38 * Random(i + row + 7.0)) / density, aside = x - middle;
    edge = max(edge, sqrt(max(radius * radius - aside * aside, 0.0)));
  }
  float aside = (fract(x * density + 0.5) - 0.5) / density, small = 0.36 / density;  // fills the gaps
  return max(edge, sqrt(max(small * small - aside * aside, 0.0)));
}

vec3 Vignette(vec3 color) {
  float edge = smoothstep(0.4, 0.95, length((at - 0.5) * vec2(0.9, 1.0)));
  return color * mix(vec3(1.0), vec3(0.80, 0.78, 0.95), edge * at.y);
}

vec4 Behind(vec2 place, float shape, float pixel) {
  float along = turned > 0.0 ? at.x + 1.5 - turned : at.y;
  vec3 color = mix(bottom, top, smoothstep(0.0, range, along));
  vec2 disc = mix(vec2(0.64, 0.34), vec2(0.60, 0.30), fever);  // height and radius
  for (int i = 0; i < 3; ++i) {
    float outside = length(place - vec2(0.5, disc.x * shape)) - disc.y * (1.0 + 0.42 * float(i));
    vec3 pale = mix(vec3(1.0), vec3(1.0, 0.93, 0.7), fever);
    color = mix(color, pale, (0.16 - 0.04 * float(i)) * Below(-pixel, pixel, outside));
  }
  float rows = 0.0;  // share of the three cloud rows that cover this pixel, 0 to 1
  for (int i = 0; i < 3; ++i) {
    float row = float(i);
    float edge = (0.26 - 0.085 * row) * shape + Puffs(place.x + row * 0.37, 2.2 + 0.5 * row, row * 31.0) * 0.85;
    float covered = clouds * Below(-pixel, pixel, place.y - edge);
    vec3 cloud = mix(bottom, vec3(1.0), 0.34 + 0.16 * row);
    color = mix(color, mix(cloud, bottom, clamp((edge - place.y) / 0.34, 0.0, 1.0) * 0.8), covered * 0.75);
    rows += covered / 3.0;
  }
  return vec4(Vignette(color), rows);
}

vec4 Front(vec2 place, float shape, float pixel) {
  vec4 sum = vec4(0.0);
  for (int i = 0; i < 2; ++i) {
    float row = float(i);
    float edge = -0.05 * row * shape + Puffs(place.x + 0.21 + row * 0.43, 2.6 - 0.5 * row, row * 17.0 + 5.0) * 0.8;
    float covered = clouds * Below(-pixel, pixel, place.y - edge) * (0.86 + 0.1 * row);
    vec3 cloud = mix(bottom, vec3(1.0), 0.62 + 0.2 * row);
    cloud = mix(cloud, bottom, clamp((edge - place.y) / 0.30, 0.0, 1.0) * 0.55);
    sum = mix(sum, vec4(cloud, 1.0), covered);
  }
  return sum;
}

void main() {
  float shape = screen.y / screen.x, pixel = 1.5 / screen.x;
  vec2 place = vec2(at.x, at.y * shape);
  result = front > 0.5 ? Front(place, shape, pixel) : Behind(place, shape, pixel);
  // Adds noise, so that the gradient has no visible steps.
  float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) - 0.5;
  result.rgb += noise / 255.0 * max(result.a, 1.0 - front);
}
