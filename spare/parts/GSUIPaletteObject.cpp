/*
 * Looks up palette entries by index and lists their keys, with the same two templates for colours
 * and fonts.
 */
#include "spare/parts/GSUIPaletteObject.h"

namespace game {

template <class Item>
static const Item& ItemAt(const std::vector<Item>& items, int index) {
  // Static, since the caller receives a reference that must outlive this call.
  static const Item none{};
  // Negative indices are ruled out before the cast, which would turn them into huge positions.
  return index >= 0 && index < std::ssize(items) ? items[static_cast<std::size_t>(index)] : none;
}
template <class Item>
static std::vector<std::string> KeysOf(const std::vector<Item>& items) {
  std::vector<std::string> keys;
  for (const Item& item : items) keys.push_back(item.key);
  return keys;
}

std::vector<std::string> GSUIPaletteObject::GetColorKeys() const { return KeysOf(colors); }
std::vector<std::string> GSUIPaletteObject::GetFontKeys() const { return KeysOf(fonts); }
const GSUIPaletteObject::ColorItem& GSUIPaletteObject::ColorAt(int index) const { return ItemAt(colors, index); }
const GSUIPaletteObject::FontItem& GSUIPaletteObject::FontAt(int index) const { return ItemAt(fonts, index); }

}  // namespace game
