// SMALLER: blurs only the bright parts, from a picture four times as wide and high.
in vec2 at;
out vec4 result;
uniform sampler2D picture;
uniform vec2 reach;  // horizontal or vertical

#ifdef SMALLER
// Reads the nearest pixel of the smaller picture.
vec4 Read(vec2 place) {
  float width = 4.0 / float(textureSize(picture, 0).x);
  vec3 color = texture(picture, vec2(at.x + round((place.x - at.x) / width) * width, at.y)).rgb;
  return vec4(color * smoothstep(0.72, 1.0, dot(color, vec3(0.3, 0.59, 0.11))), 1.0);
}
#else
vec4 Read(vec2 place) { return texture(picture, place); }
#endif

void main() {
  vec4 sum = Read(at) * 0.1963;
  sum += (Read(at + reach * 1.411764) + Read(at - reach * 1.411764)) * 0.2969;
  sum += (Read(at + reach * 3.294117) + Read(at - reach * 3.294117)) * 0.0945;
  result = sum + (Read(at + reach * 5.1764) + Read(at - reach * 5.1764)) * 0.0104;
}
