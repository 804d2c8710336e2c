#pragma once
#include <string>
#include <vector>

#include "base/Maths.h"

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

// A typeface of assets/fonts. Only the classes for texts use it.
class Font {
 public:
  static constexpr float SIZE = 64;  // size at which glyphs are measured and drawn

  static Font& Named(const std::string& name);  // logs once and returns another font if there is none
  // Returns this font, or the first other font that has the character. Asks the system's fonts last, and only for
  // letters, arrows and currency signs. Returns null if no font has the character.
  Font* For(char32_t character);
  // True: characters of which Chinese and Japanese have different shapes are drawn in the Chinese shape.
  static void PreferChinese(bool chinese) { prefersChinese_ = chinese; }

  struct Glyph {
    unsigned id = 0;  // in this font
    int letter = 0;   // index in the shaped text
    float advance = 0;
    base::Vec2 offset;
  };
  // Returns the glyphs in the order of `text`, also for letters that are written from right to left. Their distances
  // are in pixels for texts of the size SIZE. Valid until the next call for any font.
  const std::vector<Glyph>& Shape(const char32_t* text, int count);

  struct Drawing {  // the coverage of a glyph, the top row first
    int width = 0, height = 0, pitch = 0;
    base::Vec2 corner;  // upper left corner, relative to the glyph's origin; Y points up
    const unsigned char* pixels = nullptr;
  };
  Drawing Draw(unsigned glyph);  // valid until the next call

 private:
  Font() = default;
  void LoadAsset(const std::string& name);
  bool LoadFile(const std::string& path);  // returns false if the file is not a scalable font
  void Prepare();
  bool Has(char32_t character) const;
  static Font* OfSystem(char32_t character);
  static bool prefersChinese_;

  std::string file_;
  FT_FaceRec_* face_ = nullptr;
  hb_font_t* shaper_ = nullptr;
};

}  // namespace engine
