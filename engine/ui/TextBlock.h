#pragma once
#include <string>
#include <vector>

#include "base/Maths.h"

namespace engine {

// How a text looks. Lengths are in canvas units.
struct TextStyle {
  std::string font = "Nunito_900Black";
  float size = 48;
  float smallestSize = 0;           // shrinks to fit its area down to this size; 0: does not shrink
  base::Vec2 align = {0.5f, 0.5f};  // 0 is left or bottom
  bool wraps = false;               // breaks lines at the width of its area
  float outline = 0;
  base::Color outlineColor = base::Color::Black;
  float drop = 0;  // a solid shadow straight below, under the outline
  base::Color dropColor = base::Color::Black;
  base::Color bottomColor = base::Color::White;  // of letters that fade from the label's colour; multiplied with it
  float arch = 0;                                // radius on which the line is bent upward; 0 is straight
  float lineHeight = 1.2f;                       // of the size
};

// A text that was set: which glyph stands where. <color=#FFB21E>, <size=120%>, <b> and <sprite name=coin> work inside
// it.
class TextBlock {
 public:
  // Costs nothing when text, style and area are the same as before, and takes no memory when it is not longer.
  void Set(const std::string& text, const TextStyle& style, base::Vec2 area);
  base::Vec2 Size() const { return size_; }  // of the text as it was set
  int LetterCount() const { return static_cast<int>(glyphs_.size()); }
  void ShowLetters(int count) { shown_ = count; }  // only the first ones; -1: all
  void ColorLetter(int letter, base::Color color);

  static base::Vec2 Measure(const std::string& text, const TextStyle& style);  // without line breaks of our own
  static std::string MissingGlyphs();  // everything that no font has, since the start; for tests

 private:
  friend class ShapeBrush;
  struct Glyph {
    int glyph = 0;  // in the glyph atlas
    base::Vec2 position;
    float size = 0;
    float turn = 0;
    base::Color color;
  };
  std::vector<Glyph> glyphs_;
  std::string text_;
  TextStyle style_;
  base::Vec2 area_, size_;
  int shown_ = -1;
};

}  // namespace engine
