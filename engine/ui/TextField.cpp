#include "engine/ui/TextField.h"

#include <utility>

#include "base/Letters.h"
#include "engine/input/Input.h"
#include "engine/input/Pointer.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Window.h"
#include "engine/ui/LeftwardScript.h"

namespace engine {
namespace {

void TakeLastLetter(std::string& text) {
  while (!text.empty() && !base::BeginsLetter(text.back())) text.pop_back();
  if (!text.empty()) text.pop_back();
}

std::string FirstLetters(const std::string& text, int count) {
  std::string first;
  for (const char byte : text) {
    if (base::BeginsLetter(byte) && count-- == 0) break;
    first += byte;
  }
  return first;
}
}  // namespace

void TextField::SetText(const std::string& text) {
  text_ = written_ = text;
  Repaint();
}
void TextField::SetHint(const std::string& hint) {
  hint_ = hint;
  Repaint();
}
void TextField::SetStyle(const TextStyle& style, base::Color color) {
  style_ = style;
  color_ = color;
  Repaint();
}

void TextField::SetWriting(bool writing) {
  if (std::exchange(writing_, writing) == writing) return;
  written_ = text_;
  Window::ShowKeyboard(writing);
  Repaint();
  if (writing) {
    Began.Raise();
  } else {
    Ended.Raise(text_);
  }
}

void TextField::OnRelease(base::Vec2, bool inside) {
  pressed_ = false;
  if (inside) SetWriting(true);
}

void TextField::OnCreated() { AppEvents::Frame.Add(this, &TextField::HearBackKey); }

// Runs before OnFrame, so that the popup below the field stays open.
void TextField::HearBackKey() {
  if (writing_ && Input::TakeBackPress()) SetWriting(false);
}

void TextField::OnFrame() {
  if (!writing_) return;
  if (!Input::Typed().empty()) Write(Input::Typed());
  const bool isElsewhere = Pointer::WasPressed() && !pressed_;
  if (isElsewhere || !Window::HasKeyboard()) SetWriting(false);
}

void TextField::Write(const std::string& typed) {
  const std::string before = text_;
  const std::size_t end = typed.find('\n');
  for (const char byte : typed.substr(0, end)) {
    if (byte == '\b') {
      TakeLastLetter(written_);
    } else {
      written_ += byte;
    }
  }
  text_ = FirstLetters(TextBlock::Writable(written_), longest_);
  if (!Window::HasScreenKeyboard()) written_ = text_;  // so that backspace deletes what the player sees
  if (text_ != before) {
    Repaint();
    Changed.Raise(text_);
  }
  if (end != std::string::npos) SetWriting(false);
}

// The layout ignores spaces at the end of a line, but here they must move the caret.
static std::string WithSpacesAtItsEnd(std::string text) {
  std::size_t spaces = 0;
  for (; text.ends_with(' '); text.pop_back()) ++spaces;
  for (; spaces > 0; --spaces) text += "\u00A0";
  return text;
}

void TextField::Paint(Brush& brush, base::Vec2 size) {
  const bool isHint = text_.empty();
  block_.Set(isHint ? hint_ : WithSpacesAtItsEnd(TextBlock::Plain(text_)), style_, size);
  brush.Text({}, block_, isHint ? color_.WithAlpha(color_.a * 0.45f) : color_);
  if (!writing_) return;
  const bool isAtTheLeft = isHint || LeftwardScript::IsAllOf(text_);
  const float height = style_.size * 1.1f, width = block_.Size().x;
  const base::Vec2 caret{(size.x - width) * style_.align.x + (isAtTheLeft ? -8 : width + 4),
                         (size.y - height) * style_.align.y};
  brush.Box(caret, caret + base::Vec2{4, height}, {.top = color_, .bottom = color_, .rounding = 2});
}

}  // namespace engine
