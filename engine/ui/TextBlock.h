#pragma once
#include <string>
#include <vector>

#include "base/Maths.h"

namespace engine {
struct Sprite;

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
  char32_t thousands = 0;                        // is shown between groups of three digits; 0: nothing
  float bevel = 0;                               // a light upper and a dark lower rim inside the letters, so wide
  bool operator==(const TextStyle&) const = default;
};

// A text that was set: which glyph stands where. <color=#FFB21E>, <size=120%>, <b>, <sprite name=coin> and
// <link=https://example.org> work inside it.
class TextBlock {
 public:
  // Costs nothing when text, style and area are the same as before, and takes no memory when it is not longer.
  void Set(const std::string& text, const TextStyle& style, base::Vec2 area);
  base::Vec2 Size() const { return size_; }  // of the text as it was set
  int LetterCount() const { return static_cast<int>(glyphs_.size()); }
  void ShowLetters(int count) { shown_ = count; }   // only the first ones; -1: all
  void ColorLetter(int letter, base::Color color);  // until the block is set anew
  // The middle of a letter's foot, from the lower left of the area. Pose puts it elsewhere and, about it, turns the
  // letter by radians and makes it larger, until the block is set anew.
  base::Vec2 FootOf(int letter) const;
  void Pose(int letter, base::Vec2 foot, float turn, float scale);
  std::string LinkAt(base::Vec2 point) const;  // from the lower left of the area; empty beside all links
  void Renew() { area_ = {-1, -1}; }           // it is set anew next time, also when nothing differs

  static base::Vec2 Measure(const std::string& text, const TextStyle& style);  // without line breaks of our own
  // For what players write: tags in it are shown as they stand, and what no font has is left out.
  static std::string Plain(const std::string& text);
  static std::string Writable(const std::string& text);  // without what no font has
  static std::string MissingGlyphs();                    // everything that no font has, since the start; for tests
  // Characters that Chinese and Japanese share look Japanese otherwise. Holds for texts that are set from now on.
  static void PreferChinese(bool chinese);

 private:
  friend class ShapeBrush;
  struct Glyph {
    int glyph = 0;                   // in the glyph atlas
    const Sprite* sprite = nullptr;  // in place of a glyph
    base::Vec2 position;             // of its origin on the baseline, from the lower left of the area
    float size = 0;
    float turn = 0;   // radians, counter-clockwise
    float scale = 1;  // of its outline and shadow
    base::Color color;
    bool hasColor = false;  // in place of the label's
  };
  struct Link {  // the part of it that lies in one line
    std::string id;
    base::Vec2 from, to;
  };
  void AddToLink(const std::string& id, base::Vec2 from, base::Vec2 to);
  void PlaceLine(const class TextLayout& layout, std::size_t first, std::size_t end, base::Vec2 start, float width,
                 float size);

  std::vector<Glyph> glyphs_;
  std::vector<Link> links_;
  std::string text_;
  TextStyle style_;
  base::Vec2 area_, size_;
  float scale_ = 1;  // below 1 when it was shrunk
  int shown_ = -1;
};

}  // namespace engine
