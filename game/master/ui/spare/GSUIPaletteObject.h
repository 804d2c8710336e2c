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
  struct FontItem {
    std::string key, font;        // its file in assets/fonts
    float size = 0, sizeMin = 0;  // the least one of texts that shrink to fit
  };
  std::vector<ColorItem> colors;
  std::vector<FontItem> fonts;
  Event<> OnChanged;

  const ColorItem* ColorAt(int index) const;  // null when there is none
  const FontItem* FontAt(int index) const;
};

}  // namespace game
