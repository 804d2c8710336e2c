in vec3 at;
in vec4 color;
out vec4 result;

uniform highp sampler2DArray pictures;

void main() {
  vec4 picture = texture(pictures, at);
  result = vec4(picture.rgb * color.rgb, picture.a * color.a);
}
