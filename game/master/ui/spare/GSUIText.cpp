#include "game/master/ui/spare/GSUIText.h"

namespace game {

void GSUIText::SetPalette(GSUIPaletteObject& shared) {
  if (palette_) palette_->OnChanged.Remove(this, &GSUIText::OnChangedCheck);
  palette_ = shared;
  palette_->OnChanged.Add(this, &GSUIText::OnChangedCheck);
  OnChangedCheck();
}

void GSUIText::SetData(const std::string& text) {
  if (useKey) key = text;
  SetText(text);
}
void GSUIText::SetTextWithKey(const std::string& text) {
  key = text;
  SetText(text);
}

void GSUIText::OnChangedCheck() {
  const auto* const color = IsUseColorPalette ? palette_->ColorAt(selectedColorPaletteIndex) : nullptr;
  const auto* const font = IsUseFontPalette ? palette_->FontAt(selectedFontPaletteIndex) : nullptr;
  if (color) SetColor(color->color);
  if (!font) return;
  TextStyle style = Style();
  style.font = font->font;
  style.size = font->size;
  if (style.smallestSize > 0) style.smallestSize = font->sizeMin;
  SetStyle(style);
}

}  // namespace game
