#include "game/master/ui/spare/GSUIImage.h"

namespace game {

void GSUIImage::SetPalette(GSUIPaletteObject& shared) {
  if (palette) palette->OnChanged.Remove(this, &GSUIImage::OnChangedCheck);
  palette = shared;
  palette->OnChanged.Add(this, &GSUIImage::OnChangedCheck);
  OnChangedCheck();
}

void GSUIImage::OnChangedCheck() {
  const auto* const color = IsUseColorPalette ? palette->ColorAt(selectedColorPaletteIndex) : nullptr;
  if (color) SetColor(color->color);
}

}  // namespace game
