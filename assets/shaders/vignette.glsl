// The top corners are a little darker.
vec3 Vignette(vec3 color, vec2 at) {
  float edge = smoothstep(0.4, 0.95, length((at - 0.5) * vec2(0.9, 1.0)));
  return color * mix(vec3(1.0), vec3(0.80, 0.78, 0.95), edge * at.y);
}
