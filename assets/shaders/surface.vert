#include "frame.glsl"
#include "below.glsl"
#include "objects.glsl"

out vec3 place;  // in the world
out vec3 local;  // in the mesh
out vec3 normal;
out vec2 uv;
out vec4 tint;
flat out vec4 lit, shaded, highlight, settings;
flat out vec3 shade;

// The share of a lit colour that remains in shadow. Shadows are coloured, never grey, even if the material's are.
vec3 Shade() {
  vec3 shade = clamp(secondColor.rgb * secondColor.rgb / max(firstColor.rgb * firstColor.rgb, vec3(0.002)), 0.0, 1.5);
  float colourful = max(shade.r, max(shade.g, shade.b)) - min(shade.r, min(shade.g, shade.b));
  shade = mix(vec3(0.42, 0.26, 0.62), shade, smoothstep(0.0, 0.04, colourful));
  return mix(shade, vec3(0.217, 0.206, 0.532), fever);
}

// How far a ring gives way under the ball, with everything on it.
float Pressed(vec3 at) {
  vec3 way = abs(at - hit) / pressReach;
  return pressed * Below(0.0, 1.0, length(way.xz)) * Below(1.0, 2.0, way.y);
}

#ifdef BENDS
uniform vec4 arc;  // of the mesh; the angle of the piece is in the alpha of its first colour
uniform float arcEnds;
uniform vec3 arcPosition;
flat out vec4 end;

// How far a vertex moves along its ring. Only the part between the ends becomes shorter.
float Turn() {
  float whole = arc.x * 0.5, own = firstColor.a * 0.5;
  if (whole == own) return 0.0;
  float ends = arcEnds / length(vertexPosition.xz), end = min(ends, whole), ownEnd = min(ends, own);
  float fromMiddle = vertexUv.x - whole, way = whole - abs(fromMiddle);
  way = way <= end ? way * ownEnd / end : ownEnd + (way - end) * (own - ownEnd) / (whole - end);
  return own + sign(fromMiddle) * (own - way) - vertexUv.x;
}
#endif

void main() {
  vec3 vertexPosition = vertexPosition, vertexNormal = vertexNormal;
#ifdef BENDS
  float turn = Turn(), s = sin(turn), c = cos(turn);
  end = vec4(-sin(firstColor.a), -cos(firstColor.a), arc.yz);
  vertexPosition.xz = vec2(vertexPosition.x * c + vertexPosition.z * s, vertexPosition.z * c - vertexPosition.x * s);
  vertexNormal.xz = vec2(vertexNormal.x * c + vertexNormal.z * s, vertexNormal.z * c - vertexNormal.x * s);
#endif
  place = origin + mat3(axisX, axisY, axisZ) * vertexPosition;
  place.y -= Pressed(place);
  local = vertexPosition;
#ifdef BENDS
  local += arcPosition;
  local.y = arc.x > 0.0 ? local.y - arc.w : 1.0;
#endif
  normal = axisX * (vertexNormal.x / dot(axisX, axisX)) + axisY * (vertexNormal.y / dot(axisY, axisY)) +
           axisZ * (vertexNormal.z / dot(axisZ, axisZ));
  uv = vertexUv;
  tint = vertexColor;
  lit = firstColor;
  shaded = secondColor;
  shade = Shade();
  highlight = thirdColor;
  settings = numbers;
  gl_Position = toClip * vec4(place, 1.0);
}
