#include "engine/ui/ShapeBrush.h"

#include "engine/ui/GlyphAtlas.h"
#include "engine/ui/SpriteAtlas.h"
#include "engine/ui/TextBlock.h"

namespace engine {
using base::Color;
using base::Vec2;

namespace {
constexpr float RADIANS = 3.14159265f / 180;

std::uint32_t Pack(Color color) {
  const auto part = [](float value) { return static_cast<std::uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
  return part(color.r) | part(color.g) << 8 | part(color.b) << 16 | part(color.a) << 24;
}
Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
Vec2 Multiply(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
Vec2 Turn(Vec2 point, float angle) {
  const float s = std::sin(angle), c = std::cos(angle);
  return {point.x * c - point.y * s, point.x * s + point.y * c};
}
}  // namespace

void ShapeBrush::Box(Vec2 from, Vec2 to, const BoxStyle& style) {
  Shape& shape = shapes.emplace_back();
  shape.centre = (from + to) * 0.5f;
  shape.half = (to - from) * 0.5f;
  const float longest = std::min(shape.half.x, shape.half.y);
  shape.rounding = std::clamp(style.rounding + style.softness / 2, 0.0f, std::max(longest, 0.0f));
  shape.top = Pack(style.top);
  shape.bottom = Pack(style.bottom);
  shape.edgeColor = Pack(style.edgeColor);
  shape.edge = style.edge;
  shape.softness = style.softness;
  shape.turn = style.turn * RADIANS;
  shape.light = style.light;
  shape.shade = style.shade;
  shape.fadeTo = style.sweep;
  if (style.blurs) shape.kind = Shape::Blur;
  if (style.stripes > 0) {
    shape.kind = Shape::Stripes;
    shape.light = style.stripes;
  }
}

void ShapeBrush::Picture(Vec2 from, Vec2 to, const Sprite& sprite, const PictureStyle& style) {
  Shape& shape = shapes.emplace_back();
  shape.kind = Shape::Picture;
  shape.centre = (from + to) * 0.5f;
  shape.half = (to - from) * 0.5f;
  const Vec2 size = sprite.size;
  shape.from = Multiply({style.from.x, 1 - style.to.y}, size);
  shape.to = Multiply({style.to.x, 1 - style.from.y}, size);
  if (sprite.edge > 0 && style.from == Vec2{0, 0} && style.to == Vec2{1, 1}) {
    const Vec2 over = {sprite.edge, sprite.edge};
    shape.half = shape.half + Vec2{shape.half.x * 2 * sprite.edge / size.x, shape.half.y * 2 * sprite.edge / size.y};
    shape.from = shape.from - over;
    shape.to = shape.to + over;
  }
  shape.top = shape.bottom = Pack(style.tints ? style.color : Color::White.WithAlpha(style.color.a));
  shape.rounding = std::min({style.rounding, shape.half.x, shape.half.y});
  shape.turn = style.turn * RADIANS;
  shape.light = style.glows ? 1 : 0;
  shape.sprite = sprite.number;
  if (shape.half.x * 2 > 1.1f * (shape.to.x - shape.from.x)) SpriteAtlas::Shared().ShowLarge(sprite.number);
  if (sprites.empty() || sprites.back() != sprite.number) sprites.push_back(sprite.number);
  shape.fadeTo = style.sweep;
}

// Letters are drawn in several layers: the drop shadow, the outline, the letters themselves.
struct ShapeBrush::Layer {
  Color color;
  Color bottomColor = Color::White;  // multiplied with `color`
  float outline = 0;
  float drop = 0;
  float bevel = 0;
  bool isFace = false;
};

void ShapeBrush::Text(Vec2 from, const TextBlock& text, Color color) {
  const TextStyle& style = text.style_;
  const float outline = style.outline * text.scale_, drop = style.drop * text.scale_;
  const auto faded = [&](Color layer) { return layer.WithAlpha(layer.a * color.a); };
  if (drop != 0) Letters(from, text, {.color = faded(style.dropColor), .outline = outline, .drop = drop});
  if (outline > 0) Letters(from, text, {.color = faded(style.outlineColor), .outline = outline});
  Letters(from, text,
          {.color = color, .bottomColor = style.bottomColor, .bevel = style.bevel * text.scale_, .isFace = true});
}

void ShapeBrush::Letters(Vec2 from, const TextBlock& text, const Layer& layer) {
  constexpr float capitals = 0.7f;  // height of capitals, as a share of the font's size
  const int count = text.shown_ < 0 ? text.LetterCount() : std::min(text.shown_, text.LetterCount());
  for (int i = 0; i < count; ++i) {
    const TextBlock::Glyph& letter = text.glyphs_[static_cast<std::size_t>(i)];
    if (letter.sprite) {
      if (!layer.isFace) continue;
      const Vec2 half = {letter.size / 2 * letter.sprite->size.x / letter.sprite->size.y, letter.size / 2};
      const Vec2 centre = from + letter.position + Turn({half.x, letter.size * capitals / 2}, letter.turn);
      Picture(centre - half, centre + half, *letter.sprite,
              {.color = layer.color.WithAlpha(layer.color.a * letter.color.a), .turn = letter.turn / RADIANS});
      continue;
    }
    const GlyphAtlas::Glyph& glyph = GlyphAtlas::Shared().At(letter.glyph);
    if (glyph.from == glyph.to) continue;
    const float scale = letter.size / Font::SIZE;
    Shape& shape = shapes.emplace_back();
    shape.kind = Shape::Glyph;
    shape.from = glyph.from;
    shape.to = glyph.to;
    shape.half = (glyph.to - glyph.from) * (scale / 2);
    const Vec2 corner = glyph.corner * scale;
    shape.centre = from + letter.position + Turn(corner + Vec2{shape.half.x, -shape.half.y}, letter.turn);
    shape.centre.y -= layer.drop * letter.scale;
    shape.turn = letter.turn;
    const bool own = layer.isFace && letter.hasColor;
    const Color color = (own ? letter.color : layer.color).WithAlpha(layer.color.a * letter.color.a);
    shape.top = Pack(color);
    shape.bottom = Pack(color * layer.bottomColor);
    shape.edge = layer.outline * letter.scale;
    shape.softness = GlyphAtlas::MARGIN * scale;
    shape.light = layer.bevel * letter.scale;
    shape.fadeFrom = (corner.y - capitals * letter.size) / (2 * shape.half.y);
    shape.fadeTo = corner.y / (2 * shape.half.y);
  }
}

}  // namespace engine
