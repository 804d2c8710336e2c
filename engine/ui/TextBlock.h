#pragma once
#include <string>
#include <vector>

#include "base/Maths.h"

namespace engine {
struct Sprite;

// The look of a text. Lengths are in canvas units.
struct TextStyle {
  std::string font = "Nunito_900Black";
  float size = 48;
  float smallestSize = 0;           // the text shrinks down to this size to fit its area; 0: it does not shrink
  base::Vec2 align = {0.5f, 0.5f};  // 0 is left or bottom
  bool wraps = false;               // breaks lines at the width of the area
  float outline = 0;
  base::Color outlineColor = base::Color::Black;
  float drop = 0;  // length of a solid shadow straight below, under the outline
  base::Color dropColor = base::Color::Black;
  base::Color bottomColor = base::Color::White;  // lower colour of a gradient; multiplied with the label's colour
  float arch = 0;                                // radius for bending the line upward; 0 is straight
  float lineHeight = 1.2f;                       // as a factor of the size
  char32_t thousands = 0;                        // separator between groups of three digits; 0: none
  float bevel = 0;                               // width of a light upper and a dark lower rim inside the letters
  bool operator==(const TextStyle&) const = default;
};

// A text with the positions of all its glyphs. Supports the tags <color=#FFB21E>, <size=120%>, <b>, <sprite name=coin>,
// <link=https://example.org>, and <mspace=32> for letters of the same width.
class TextBlock {
 public:
  // Does nothing if text, style and area are unchanged. Allocates no memory unless the text is longer than before.
  void Set(const std::string& text, const TextStyle& style, base::Vec2 area);
  base::Vec2 Size() const { return size_; }  // of the finished text
  int LetterCount() const { return static_cast<int>(glyphs_.size()); }
  void ShowLetters(int count) { shown_ = count; }   // shows only the first `count` letters; -1: all
  void ColorLetter(int letter, base::Color color);  // until the next change by Set
  // FootOf returns the bottom centre of a letter, from the lower left of the area. Pose moves this point, rotates the
  // letter around it by `turn` radians, and scales it, until the next change by Set.
  base::Vec2 FootOf(int letter) const;
  void Pose(int letter, base::Vec2 foot, float turn, float scale);
  std::string LinkAt(base::Vec2 point) const;  // `point` is from the lower left of the area; empty if there is no link
  void Renew() { area_ = {-1, -1}; }           // the next Set rebuilds the text, even without a change

  static base::Vec2 Measure(const std::string& text, const TextStyle& style);  // without automatic line breaks
  // For texts written by players: shows tags as plain text, and removes characters that no font has.
  static std::string Plain(const std::string& text);
  static std::string Writable(const std::string& text);  // removes characters that no font has
  static std::string MissingGlyphs();  // codes of all characters that texts have shown as "?" so far; for tests
  // Selects Chinese instead of Japanese forms for characters that both share. Applies to texts set afterwards.
  static void PreferChinese(bool chinese);

 private:
  friend class ShapeBrush;
  struct Glyph {
    int glyph = 0;                   // index in the glyph atlas
    const Sprite* sprite = nullptr;  // replaces the glyph if not null
    base::Vec2 position;             // of its origin on the baseline, from the lower left of the area
    float size = 0;
    float turn = 0;   // radians, counter-clockwise
    float scale = 1;  // also scales its outline and shadow
    base::Color color;
    bool hasColor = false;  // `color` replaces the label's colour
  };
  struct Link {  // the part of a link within one line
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
  float scale_ = 1;  // below 1 if the text was shrunk
  int shown_ = -1;
};

}  // namespace engine
