#pragma once
#include <unordered_map>
#include <vector>

#include "engine/ui/Font.h"
#include "engine/ui/Shelves.h"

namespace engine {

// The glyphs of all texts so far as distance fields in one texture. Each is drawn when a text needs it first.
class GlyphAtlas {
 public:
  static constexpr int WIDTH = 2048;
  static constexpr int MARGIN = 12;  // how far the field reaches beyond the outline, in pixels of Font::SIZE

  struct Glyph {          // in pixels of the texture and of Font::SIZE
    base::Vec2 from, to;  // the upper left corner first; equal when there is nothing to see
    base::Vec2 corner;    // the upper left one, from the origin of the glyph
  };
  static GlyphAtlas& Shared();
  int Find(Font& font, unsigned glyph);
  const Glyph& At(int index) const { return glyphs_[static_cast<std::size_t>(index)]; }
  void Bind();  // its texture, with all glyphs found so far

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
  int context_ = 0;                            // of the texture
  int height_ = 0;                             // of the texture
  int changedFrom_ = 1 << 20, changedTo_ = 0;  // rows that the texture does not have yet
};

}  // namespace engine
