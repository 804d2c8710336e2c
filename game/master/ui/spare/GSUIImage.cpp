#include "game/master/ui/spare/GSUIImage.h"

namespace game {

void GSUIImage::SetPalette(GSUIPaletteObject& shared) {
  if (palette_) palette_->OnChanged.Remove(this, &GSUIImage::OnChangedCheck);
  palette_ = shared;
  palette_->OnChanged.Add(this, &GSUIImage::OnChangedCheck);
  OnChangedCheck();
}

void GSUIImage::OnChangedCheck() {
  const auto* const color = IsUseColorPalette ? palette_->ColorAt(selectedColorPaletteIndex) : nullptr;
  if (color) SetColor(color->color);
}

}  // namespace game
