#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/common/Game.h"

namespace game {

// Colours and fonts shared by many widgets. Raise OnChanged after changes; the widgets then update.
class GSUIPaletteObject : public Referable {
 public:
  struct ColorItem {
    std::string key;
    Color color;
  };
  // Empty values leave the text unchanged.
  struct FontItem {
    std::string key, font;                     // file in assets/fonts
    float size = 0, sizeMin = 0, sizeMax = 0;  // `sizeMin` and `sizeMax`: for texts that shrink to fit
  };
  std::vector<ColorItem> colors;
  std::vector<FontItem> fonts;
  Event<> OnChanged;

  std::vector<std::string> GetColorKeys() const;
  std::vector<std::string> GetFontKeys() const;
  // The entry at `index`. If there is none, white, or an empty font.
  const ColorItem& ColorAt(int index) const;
  const FontItem& FontAt(int index) const;
};

}  // namespace game
