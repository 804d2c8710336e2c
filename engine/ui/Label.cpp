#include "engine/ui/Label.h"

#include <utility>

#include "engine/tween/Motion.h"

namespace engine {

void Label::SetText(const std::string& text) {
  if (text == text_) return;
  text_ = text;
  Repaint();
}
void Label::SetStyle(const TextStyle& style) {
  style_ = style;
  Repaint();
}
void Label::SetColor(base::Color color) {
  const bool hadOthers = std::exchange(hasColoredLetters_, false);
  if (hadOthers) block_.Renew();
  if (std::exchange(color_, color) != color || hadOthers) Repaint();
}
void Label::ColorLetter(int letter, base::Color color) {
  block_.ColorLetter(letter, color);
  hasColoredLetters_ = true;
  Repaint();
}
const TextBlock& Label::Block() {
  block_.Set(text_, style_, Area().Size());
  return block_;
}
std::string Label::LinkAt(base::Vec2 point) { return Block().LinkAt(point); }
int Label::LetterCount() { return Block().LetterCount(); }
void Label::ShowLetters(int count) {
  block_.ShowLetters(count);
  Repaint();
}

base::Vec2 Label::TextSize() const { return TextBlock::Measure(text_, style_); }

void Label::Paint(Brush& brush, base::Vec2 size) {
  block_.Set(text_, style_, size);
  brush.Text({}, block_, color_);
}

Tween Label::ColorTo(base::Color color, float seconds) {
  return TweenTo(*this, &Label::Color, &Label::SetColor, color, seconds);
}

}  // namespace engine
