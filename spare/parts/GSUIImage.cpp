/*
 * Draws a picture in a colour of a shared palette, over an optional shadow and outline. The
 * palette's event reaches OnChangedCheck, which applies the selected colour if that is enabled.
 * Paint works from back to front: shadow, outline, then the picture.
 */
#include "spare/parts/GSUIImage.h"

namespace game {

void GSUIImage::SetPalette(GSUIPaletteObject& shared) {
  // Otherwise a replaced palette would go on calling this image.
  if (palette_) palette_->OnChanged.Remove(this, &GSUIImage::OnChangedCheck);
  palette_ = shared;
  palette_->OnChanged.Add(this, &GSUIImage::OnChangedCheck);
}

void GSUIImage::OnColorChanged() { SetTint(GetColor(selectedColorPaletteIndex)); }
void GSUIImage::OnChangedCheck() {
  if (IsUseColorPalette) OnColorChanged();
}

// Outline and shadow follow the shape of the sprite.
void GSUIImage::Paint(Brush& brush, Vec2 size) {
  constexpr Vec2 rim = {4, 4}, below = {0, 6};
  const base::Color dark = base::Color::Black.WithAlpha(0.35f);
  const std::string sprite = SpriteName();
  if (!sprite.empty()) {
    if (IsUseShadow) brush.Picture(below * -1, size - below, *Sprite::Named(sprite), {.color = dark, .tints = true});
    const Sprite* const edged = IsUseOutline ? Sprite::Named(sprite + "!") : nullptr;
    if (edged) brush.Picture({}, size, *edged);
  } else {
    if (IsUseShadow) {
      // For a size of 100 by 50, the box runs from (-4, -10) to (104, 48).
      brush.Box(rim * -1 - below, size + rim - below,
                {.top = dark, .bottom = dark, .rounding = Rounding() + rim.x, .softness = 8});
    }
    if (IsUseOutline) brush.Box(rim * -1, size + rim, {.rounding = Rounding() + rim.x});
  }
  Picture::Paint(brush, size);
}

}  // namespace game
