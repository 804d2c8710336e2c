// Small pictures that face the camera.
#include "frame.glsl"
layout(location = 0) in vec3 center;
layout(location = 1) in float spritePicture;
layout(location = 2) in vec4 spriteColor;
layout(location = 3) in vec3 size;  // half the width as an arrow on the screen (right and up), and half the height
layout(location = 4) in vec2 spriteKind;  // 1 for light instead of paint; 1 to stretch only the part between the ends
out vec3 at;
flat out float ends;  // share of the length for each end
out vec4 color;

void main() {
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
  vec2 across = size.xy, along = normalize(vec2(-size.y, size.x)) * size.z;
  vec2 offset = across * corner.x + along * corner.y;
  at = vec3(corner.x * 0.5 + 0.5, 0.5 - corner.y * 0.5, spritePicture);
  ends = spriteKind.y > 0.5 ? 0.5 * min(size.z / length(across), 1.0) : 0.5;
  color = vec4(spriteColor.rgb * spriteColor.a, spriteColor.a * (1.0 - spriteKind.x));
  gl_Position = toClip * vec4(center + right * offset.x + up * offset.y, 1.0);
}
