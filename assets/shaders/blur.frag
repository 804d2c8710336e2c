// SMALLER: of the bright parts of a picture four times as large.
in vec2 at;
out vec4 result;
uniform sampler2D picture;
uniform vec2 reach;  // sideways or up

#ifdef SMALLER
vec4 Pixel(vec2 place) {
  vec3 color = texture(picture, place).rgb;
  float bright = smoothstep(0.72, 1.0, dot(color, vec3(0.3, 0.59, 0.11)));
  return vec4(color * bright, 1.0);
}

// Between two pixels of the smaller picture, beside this one.
vec4 Read(vec2 place) {
  float width = 4.0 / float(textureSize(picture, 0).x), way = (place.x - at.x) / width;
  vec2 left = vec2(at.x + floor(way) * width, at.y);
  return mix(Pixel(left), Pixel(left + vec2(width, 0.0)), fract(way));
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
