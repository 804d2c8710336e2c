#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/Game.h"

namespace game {

// Colours and fonts that many widgets share. Whoever changes it raises OnChanged, and they follow.
class GSUIPaletteObject : public Referable {
 public:
  struct ColorItem {
    std::string key;
    Color color;
  };
  // What it leaves empty stays as the text has it.
  struct FontItem {
    std::string key, font;                     // its file in assets/fonts
    float size = 0, sizeMin = 0, sizeMax = 0;  // the last two are for texts that shrink to fit
  };
  std::vector<ColorItem> colors;
  std::vector<FontItem> fonts;
  Event<> OnChanged;

  std::vector<std::string> GetColorKeys() const;
  std::vector<std::string> GetFontKeys() const;
  // The entry at this place; white, or no font at all, when there is none.
  const ColorItem& ColorAt(int index) const;
  const FontItem& FontAt(int index) const;
};

}  // namespace game
