// Draws the sky where no object covers it.
in vec2 at;
out vec4 result;
uniform sampler2D sky;

void main() { result = vec4(texture(sky, at).rgb, 1.0); }
