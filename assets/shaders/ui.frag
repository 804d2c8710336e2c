// Draws boxes, pictures and letters of the interface. Colours are premultiplied with their alpha.
in vec2 at, part, inMask;
flat in mediump vec4 topColor, bottomColor, rimColor;  // phones are faster with less exact colours
flat in vec4 shape, light, textureArea, mask;
flat in vec2 halfSize;
flat in float alpha, pixel, maskPixel;
#ifdef ONLY  // a program for one kind of shape: without a graphics card, all branches would be computed for each pixel
const uint kind = ONLY;
#else
flat in uint kind;
#endif
#ifndef PLAIN  // PLAIN: for shapes without rims of light and shade, and without a hidden part, as most are
const bool isPlain = false;
#else
const bool isPlain = true;
#endif

uniform sampler2D pictures, glyphs, behind;
uniform vec2 atlas, view;
out mediump vec4 color;

mediump vec4 premultiply(mediump vec4 c) { return vec4(c.rgb * c.a, c.a); }

// The distance to the area's outline, in units of the element; negative inside.
float outlineAt(vec2 point) {
  vec2 d = abs(point) - halfSize + shape.x;
  return length(max(d, 0.0)) + min(max(d.x, d.y), 0.0) - shape.x;
}
float covered(float distance) { return clamp(0.5 - distance / pixel, 0.0, 1.0); }

mediump vec4 box() {
  float distance = outlineAt(at);
  float fade = max(shape.z, 0.5 * pixel);
  float inside = clamp(0.5 - distance / (2.0 * fade), 0.0, 1.0);
  if (shape.z > pixel) inside = inside * inside * (3.0 - 2.0 * inside);

  mediump vec4 c = premultiply(mix(topColor, bottomColor, clamp(part.y, 0.0, 1.0)));
  float edge = shape.y > 0.0 ? 1.0 - covered(distance + shape.y) : 0.0;
  if (!isPlain && (light.x > 0.0 || light.y > 0.0)) {
    float width = min(min(halfSize.x, halfSize.y) * 0.35, 16.0);
    float near = clamp((distance + shape.y + width) / width, 0.0, 1.0);
    near *= near * (1.0 - edge);
    float upward = outlineAt(at + vec2(0, 0.5)) - outlineAt(at - vec2(0, 0.5));
    c.rgb = mix(c.rgb, vec3(c.a), near * max(upward, 0.0) * light.x);
    c.rgb *= 1.0 - near * max(-upward, 0.0) * light.y;
  }
  return mix(c, premultiply(rimColor), edge) * inside;
}

// 1 within the visible part of a shape, clockwise from the top; `share` is that part of a full turn.
float swept(float share) {
  if (isPlain || share >= 1.0) return 1.0;
  float turn = fract(atan(at.x, at.y) / 6.2831853);
  return covered(max(turn - share, -turn) * 6.2831853 * length(at));
}

mediump vec4 stripes() {
  float period = light.x;
  float across = fract((at.x - at.y) / period) * period;
  float inside = covered(outlineAt(at)) * covered((abs(across - period * 0.5) - period * 0.25) * 0.7071);
  return premultiply(topColor) * inside;
}

mediump vec4 picture(vec2 texel) {
  mediump vec4 c = texture(pictures, texel / atlas);
  c = vec4(c.rgb * topColor.rgb, c.a) * topColor.a;
  if (shape.x > 0.0) c *= covered(outlineAt(at));
  if (light.x > 0.0) c.a = 0.0;
  return c;
}

mediump vec4 blurred() {
  mediump vec4 tint = mix(topColor, bottomColor, clamp(part.y, 0.0, 1.0));
  mediump vec3 c = texture(behind, gl_FragCoord.xy / view).rgb;
  float brightness = dot(c, vec3(1.0 / 3.0));
  c = mix(c, tint.rgb * (0.55 + 0.9 * brightness), tint.a);
  c = mix(vec3(dot(c, vec3(1.0 / 3.0))), c, 1.12);  // blended colours look duller than each alone
  return vec4(c, 1.0) * covered(outlineAt(at));
}

// How far the point lies inside the letter, in units of the element.
float insideLetter(vec2 texel) {
  return (texture(glyphs, texel / vec2(textureSize(glyphs, 0))).r - 0.5019608) * 2.0 * shape.z;
}

mediump vec4 letter(vec2 texel) {
  float inside = clamp((insideLetter(texel) + shape.y) / (1.2 * pixel) + 0.5, 0.0, 1.0);
  mediump vec4 c = mix(topColor, bottomColor, clamp((part.y - light.z) / (light.w - light.z), 0.0, 1.0));
  if (!isPlain && light.x > 0.0) {
    vec2 up = vec2(0.0, light.x / (2.0 * halfSize.y) * (textureArea.w - textureArea.y));
    float above = insideLetter(texel - up), below = insideLetter(texel + up);
    c.rgb = mix(c.rgb, vec3(1), 0.75 * clamp(0.5 - above / 2.0, 0.0, 1.0));
    c.rgb *= 1.0 - 0.22 * clamp(0.5 - below / 2.0, 0.0, 1.0);
  }
  return premultiply(c) * inside;
}

void main() {
  vec2 inner = min(inMask - mask.xy, mask.zw - inMask) / maskPixel + 0.5;
  float shown = alpha * clamp(min(inner.x, inner.y), 0.0, 1.0);
  vec2 texel = mix(textureArea.xy, textureArea.zw, part);
  if (kind == 0u) {
    color = box() * swept(light.w);
  } else if (kind == 1u) {
    color = picture(texel) * swept(light.w);
  } else if (kind == 2u) {
    color = letter(texel);
  } else if (kind == 3u) {
    color = stripes();
  } else {
    color = blurred();
  }
  color *= shown;
}
