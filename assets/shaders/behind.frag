// The sky where nothing stands before it.
out vec4 result;
uniform sampler2D sky;

void main() { result = vec4(texelFetch(sky, ivec2(gl_FragCoord.xy), 0).rgb, 1.0); }
