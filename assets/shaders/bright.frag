// What glows: only the bright parts.
in vec2 at;
out vec4 result;
uniform sampler2D picture;

void main() {
  vec3 color = texture(picture, at).rgb;
  result = vec4(color * smoothstep(0.72, 1.0, dot(color, vec3(0.3, 0.59, 0.11))), 1.0);
}
