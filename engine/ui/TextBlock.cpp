#include "engine/ui/TextBlock.h"

#include "base/Letters.h"
#include "engine/ui/Brush.h"
#include "engine/ui/Font.h"
#include "engine/ui/GlyphAtlas.h"
#include "engine/ui/TextLayout.h"

namespace engine {
using base::Vec2;

namespace {
TextLayout& Scratch() {
  static TextLayout& layout = *new TextLayout;
  return layout;
}

// Breaks the lines for this font size. Returns true if the text then fits.
bool Fits(TextLayout& layout, const TextStyle& style, float size, Vec2 area) {
  const bool keepsWords = layout.Break(style.wraps ? area.x / size : 0);
  const Vec2 used = layout.Size(style.lineHeight) * size;
  constexpr float slack = 1.001f;
  return keepsWords && (area.x <= 0 || used.x <= area.x * slack) && (area.y <= 0 || used.y <= area.y * slack);
}

// Returns the largest font size that fits, with the lines broken for it.
float Shrink(TextLayout& layout, const TextStyle& style, Vec2 area) {
  if (Fits(layout, style, style.size, area) || style.smallestSize <= 0) return style.size;
  float fits = std::min(style.smallestSize, style.size), tooLarge = style.size;
  for (int i = 0; i < 8; ++i) {
    const float middle = (fits + tooLarge) / 2;
    (Fits(layout, style, middle, area) ? fits : tooLarge) = middle;
  }
  Fits(layout, style, fits, area);
  return fits;
}

// Makes the lines about equally long, without adding one.
void Narrow(TextLayout& layout, float widest, std::size_t lines, bool bySentences) {
  const std::ptrdiff_t sentences = bySentences ? layout.SentenceLines() : 0;
  float fits = widest, tooNarrow = widest / 3;
  for (int i = 0; i < 6; ++i) {
    const float middle = (fits + tooNarrow) / 2;
    const bool keepsWords = layout.Break(middle, bySentences);
    const bool isGood = keepsWords && layout.Lines().size() == lines && layout.SentenceLines() >= sentences;
    (isGood ? fits : tooNarrow) = middle;
  }
  layout.Break(fits, bySentences);
}

// Avoids lines with a single word. Starts new sentences on a new line if that needs no further line.
void Balance(TextLayout& layout, float widest) {
  const std::size_t lines = layout.Lines().size();
  if (lines < 2 || lines > 4) return;
  if (layout.Break(widest, true) && layout.Lines().size() == lines && layout.SentenceLines() > 0) {
    Narrow(layout, widest, lines, true);
    if (!layout.HasShortRest()) return;
  }
  Narrow(layout, widest, lines, false);
}
}  // namespace

void TextBlock::Set(const std::string& text, const TextStyle& style, Vec2 area) {
  if (text == text_ && style == style_ && area == area_) return;
  text_ = text;
  style_ = style;
  area_ = area;
  TextLayout& layout = Scratch();
  layout.Read(text, style);
  const float size = Shrink(layout, style, area);
  if (style.wraps && area.x > 0) Balance(layout, area.x / size);
  layout.Arrange();
  scale_ = size / style.size;
  size_ = layout.Size(style.lineHeight) * size;
  glyphs_.clear();
  links_.clear();
  constexpr float baseline = 0.85f;  // below the top of a line; centres capitals, which are 0.7 high
  float top = area.y * style.align.y + size_.y * (1 - style.align.y);
  for (const TextLayout::Line& line : layout.Lines()) {
    if (&line != &layout.Lines().front()) top -= (style.lineHeight - 1) * line.size * size;
    const Vec2 start = {(area.x - line.width * size) * style.align.x, top - baseline * line.size * size};
    PlaceLine(layout, line.first, line.end, start, line.width * size, size);
    top -= line.size * size;
  }
}

void TextBlock::PlaceLine(const TextLayout& layout, std::size_t first, std::size_t end, Vec2 start, float width,
                          float size) {
  float x = 0;
  for (std::size_t i = first; i < end; ++i) {
    const TextLayout::Letter& letter = layout.Letters()[i];
    Glyph& glyph = glyphs_.emplace_back();
    glyph.glyph = letter.glyph;
    glyph.sprite = letter.sprite;
    glyph.size = letter.size * size;
    glyph.color = letter.color;
    glyph.hasColor = letter.hasColor;
    const float advance = letter.advance * size;
    if (letter.link >= 0) {
      const Vec2 from = start + Vec2{x, -0.25f * letter.size * size};
      AddToLink(layout.Links()[static_cast<std::size_t>(letter.link)], from,
                from + Vec2{advance, style_.lineHeight * letter.size * size});
    }
    const Vec2 offset = letter.offset * size;
    glyph.position = start + Vec2{x, 0} + offset;
    if (style_.arch > 0) {  // places the middle of each letter on a circle
      const float angle = (x + (advance - width) / 2) / style_.arch;
      const float s = std::sin(angle), c = std::cos(angle), side = offset.x - advance / 2;
      glyph.turn = -angle;
      glyph.position = start + Vec2{width / 2 + s * style_.arch + side * c + offset.y * s,
                                    (c - 1) * style_.arch - side * s + offset.y * c};
    }
    x += advance;
  }
}

void TextBlock::AddToLink(const std::string& id, Vec2 from, Vec2 to) {
  if (!links_.empty() && links_.back().id == id && links_.back().from.y == from.y) {
    links_.back().to = to;
  } else {
    links_.push_back({id, from, to});
  }
}
std::string TextBlock::LinkAt(Vec2 point) const {
  for (const auto& [id, from, to] : links_) {
    if (point.x >= from.x && point.x <= to.x && point.y >= from.y && point.y <= to.y) return id;
  }
  return "";
}

void TextBlock::ColorLetter(int letter, base::Color color) {
  if (letter < 0 || letter >= LetterCount()) return;
  Glyph& glyph = glyphs_[static_cast<std::size_t>(letter)];
  glyph.color = color;
  glyph.hasColor = true;
}

Vec2 TextBlock::FootOf(int letter) const {
  const Glyph& glyph = glyphs_.at(static_cast<std::size_t>(letter));
  float middle = 0;  // the middle of the letter's visible part
  if (glyph.sprite) {
    middle = glyph.size / 2 * glyph.sprite->size.x / glyph.sprite->size.y;
  } else {
    const GlyphAtlas::Glyph& shape = GlyphAtlas::Shared().At(glyph.glyph);
    middle = (shape.corner.x + (shape.to.x - shape.from.x) / 2) * glyph.size / Font::SIZE;
  }
  return glyph.position + Vec2{std::cos(glyph.turn), std::sin(glyph.turn)} * middle;
}
void TextBlock::Pose(int letter, Vec2 foot, float turn, float scale) {
  Glyph& glyph = glyphs_.at(static_cast<std::size_t>(letter));
  const Vec2 away = (glyph.position - FootOf(letter)) * scale;
  const float s = std::sin(turn), c = std::cos(turn);
  glyph.position = foot + Vec2{away.x * c - away.y * s, away.x * s + away.y * c};
  glyph.turn += turn;
  glyph.size *= scale;
  glyph.scale *= scale;
}

Vec2 TextBlock::Measure(const std::string& text, const TextStyle& style) {
  TextLayout& layout = Scratch();
  layout.Read(text, style);
  layout.Break(0);
  return layout.Size(style.lineHeight) * style.size;
}

std::string TextBlock::Plain(const std::string& text) {
  std::string readable = Writable(text), plain;
  if (base::IsBlank(readable)) readable = text;  // show something, even if no font has it
  for (const char byte : readable) {
    plain += byte;
    if (byte == '<') plain += "\u2060";  // an invisible character, so that no tag begins here
  }
  return plain;
}

std::string TextBlock::Writable(const std::string& text) { return TextLayout::Writable(text); }
std::string TextBlock::MissingGlyphs() { return TextLayout::Missing(); }
void TextBlock::PreferChinese(bool chinese) { Font::PreferChinese(chinese); }

}  // namespace engine
