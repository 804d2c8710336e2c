// Darkens the top corners slightly.
const vec3 darker = vec3(0.20, 0.22, 0.05);
float Corner(vec2 at) { return smoothstep(0.4, 0.95, length((at - 0.5) * vec2(0.9, 1.0))) * at.y; }
vec3 Vignette(vec3 color, vec2 at) { return color * (1.0 - Corner(at) * darker); }
