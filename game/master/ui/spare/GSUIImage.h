#pragma once
#include "engine/ui/Picture.h"
#include "game/master/ui/spare/GSUIPaletteObject.h"

namespace game {

// A picture in the colour of a palette. It may have a white rim and throw a shadow.
class GSUIImage : public Picture {
 public:
  int selectedColorPaletteIndex = 0;
  bool IsUseColorPalette = true;
  bool IsUseOutline = false, IsUseShadow = false;

  const Ref<GSUIPaletteObject>& Palette() const { return palette_; }
  void SetPalette(GSUIPaletteObject& shared);  // followed from its next change on
  void OnColorChanged();                       // takes the selected colour
  void OnChangedCheck();                       // the palette has changed
  void OnUseOutline() { Repaint(); }           // after a change of IsUseOutline; the same for the shadow
  void OnUseShadow() { Repaint(); }
  base::Color GetColor(int index) const { return palette_->ColorAt(index).color; }

 private:
  void Paint(Brush& brush, Vec2 size) override;
  Ref<GSUIPaletteObject> palette_;
};

}  // namespace game
