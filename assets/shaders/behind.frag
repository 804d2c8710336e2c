// The world before the sky.
in vec2 at;
out vec4 result;
uniform sampler2D sky, world;

void main() {
  vec4 front = texture(world, at);
  result = vec4(texture(sky, at).rgb * (1.0 - front.a) + front.rgb, 1.0);
}
