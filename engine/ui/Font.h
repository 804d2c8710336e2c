#pragma once
#include <string>
#include <vector>

#include "base/Maths.h"

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

// A typeface of assets/fonts. Texts use it; nobody else needs to.
class Font {
 public:
  static constexpr float SIZE = 64;  // what glyphs are measured and drawn at

  static Font& Named(const std::string& name);  // logs once and gives another when there is none
  // The font itself, or the first other one that has the character, at last one of the system; null when none has.
  Font* For(char32_t character);
  static void PreferChinese(bool chinese) { prefersChinese_ = chinese; }

  struct Glyph {
    unsigned id = 0;  // in this font
    int letter = 0;   // of the text that was shaped
    float advance = 0;
    base::Vec2 offset;
  };
  // Glyphs as they are read, with their distances, in units of SIZE. The list is used again by the next call.
  const std::vector<Glyph>& Shape(const char32_t* text, int count);

  struct Drawing {  // the coverage of a glyph, the top row first
    int width = 0, height = 0, pitch = 0;
    base::Vec2 corner;  // the upper left one, from the origin of the glyph
    const unsigned char* pixels = nullptr;
  };
  Drawing Draw(unsigned glyph);  // holds until the next call

 private:
  Font() = default;
  void LoadAsset(const std::string& name);
  bool LoadFile(const std::string& path);  // false when it is no font that can be drawn at any size
  void Prepare();
  bool Has(char32_t character) const;
  static Font* OfSystem(char32_t character);
  static bool prefersChinese_;

  std::string file_;
  FT_FaceRec_* face_ = nullptr;
  hb_font_t* shaper_ = nullptr;
};

}  // namespace engine
