in vec3 at;
in vec4 color;
flat in float ends;
out vec4 result;

uniform highp sampler2DArray pictures;

void main() {
  float x = min(at.x / ends, 1.0) * 0.5 + max((at.x - 1.0 + ends) / ends, 0.0) * 0.5;
  vec4 picture = texture(pictures, vec3(x, at.yz));
  result = vec4(picture.g * color.rgb + (picture.r - picture.b) * color.a, picture.a * color.a);
}
