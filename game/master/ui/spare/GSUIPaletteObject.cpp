#include "game/master/ui/spare/GSUIPaletteObject.h"

namespace game {

template <class Item>
static const Item* ItemAt(const std::vector<Item>& items, int index) {
  return index >= 0 && index < static_cast<int>(items.size()) ? &items[static_cast<std::size_t>(index)] : nullptr;
}

const GSUIPaletteObject::ColorItem* GSUIPaletteObject::ColorAt(int index) const { return ItemAt(colors, index); }
const GSUIPaletteObject::FontItem* GSUIPaletteObject::FontAt(int index) const { return ItemAt(fonts, index); }

}  // namespace game
