in vec2 at;
out vec4 result;
uniform sampler2D picture;
uniform vec2 reach;  // sideways or up

void main() {
  vec4 sum = texture(picture, at) * 0.1963;
  sum += (texture(picture, at + reach * 1.411764) + texture(picture, at - reach * 1.411764)) * 0.2969;
  sum += (texture(picture, at + reach * 3.294117) + texture(picture, at - reach * 3.294117)) * 0.0945;
  result = sum + (texture(picture, at + reach * 5.1764) + texture(picture, at - reach * 5.1764)) * 0.0104;
}
