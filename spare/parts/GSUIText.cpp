/*
 * Applies the colour and font of a shared palette to a label, either directly or when the palette
 * raises its event. Font values are merged into the label's present style.
 */
#include "spare/parts/GSUIText.h"

namespace game {

void GSUIText::SetPalette(GSUIPaletteObject& shared) {
  if (palette_) palette_->OnChanged.Remove(this, &GSUIText::OnChangedCheck);
  palette_ = shared;
  palette_->OnChanged.Add(this, &GSUIText::OnChangedCheck);
}

void GSUIText::SetData(const std::string& text) {
  if (useKey) key = text;
  SetText(text);
}
void GSUIText::SetTextWithKey(const std::string& text) {
  key = text;
  SetText(text);
}

void GSUIText::OnColorChanged() { SetColor(GetColor(selectedColorPaletteIndex)); }

void GSUIText::OnFontChanged() {
  const GSUIPaletteObject::FontItem& font = palette_->FontAt(selectedFontPaletteIndex);
  TextStyle style = Style();
  // Read before the style is changed: a smallest size above 0 marks a text that shrinks to fit.
  const bool fits = style.smallestSize > 0;
  // With size 30 and sizeMax 40, a shrinking text gets 40 and another text 30.
  const float size = fits && font.sizeMax > 0 ? font.sizeMax : font.size;
  if (!font.font.empty()) style.font = font.font;
  if (size > 0) style.size = size;
  if (fits && font.sizeMin > 0) style.smallestSize = font.sizeMin;
  SetStyle(style);
}

void GSUIText::OnChangedCheck() {
  if (IsUseColorPalette) OnColorChanged();
  if (IsUseFontPalette) OnFontChanged();
}

}  // namespace game
