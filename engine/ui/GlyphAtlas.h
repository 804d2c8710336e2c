#pragma once
#include <unordered_map>
#include <vector>

#include "engine/ui/Font.h"
#include "engine/ui/Shelves.h"

namespace engine {

// All glyphs used so far, as distance fields in one texture. Each glyph is drawn when a text first needs it.
class GlyphAtlas {
 public:
  static constexpr int WIDTH = 2048;
  static constexpr int MARGIN = 12;  // width of the field around the outline, in pixels

  struct Glyph {          // in pixels of the texture, which has the glyphs at Font::SIZE
    base::Vec2 from, to;  // upper left and lower right corner; equal if the glyph is invisible
    base::Vec2 corner;    // upper left corner, relative to the glyph's origin; Y points up
  };
  static GlyphAtlas& Shared();
  int Find(Font& font, unsigned glyph);
  const Glyph& At(int index) const { return glyphs_[static_cast<std::size_t>(index)]; }
  void Bind();  // binds the texture with all glyphs found so far

 private:
  struct Key {
    const Font* font;
    unsigned glyph;
    bool operator==(const Key&) const = default;
  };
  struct Hash {
    std::size_t operator()(const Key& key) const { return std::hash<const void*>()(key.font) * 31 + key.glyph; }
  };
  Glyph Draw(Font& font, unsigned glyph);

  std::unordered_map<Key, int, Hash> found_;
  std::vector<Glyph> glyphs_;
  Shelves shelves_{WIDTH};
  std::vector<unsigned char> pixels_;

  unsigned texture_ = 0;
  int context_ = 0;  // Window::Context in which the texture was made
  int height_ = 0;
  int changedFrom_ = 1 << 20, changedTo_ = 0;  // rows not yet uploaded to the texture
};

}  // namespace engine
