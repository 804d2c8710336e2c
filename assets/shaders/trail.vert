#include "frame.glsl"
layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec2 vertexAt;
layout(location = 2) in vec4 vertexColor;
out vec2 at;  // x: across, -1 to 1; y: from the head at 0 to the end at 1
out vec4 color;

void main() {
  at = vertexAt;
  color = vertexColor;
  gl_Position = toClip * vec4(vertexPosition, 1.0);
}
