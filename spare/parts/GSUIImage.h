#pragma once
#include "engine/ui/Picture.h"
#include "spare/parts/GSUIPaletteObject.h"

namespace game {

// A picture in a colour of a palette, with optional outline and shadow.
class GSUIImage : public Picture {
 public:
  int selectedColorPaletteIndex = 0;
  bool IsUseColorPalette = true;
  bool IsUseOutline = false, IsUseShadow = false;

  const Ref<GSUIPaletteObject>& Palette() const { return palette_; }
  void SetPalette(GSUIPaletteObject& shared);  // takes effect when `shared` next raises OnChanged
  void OnColorChanged();                       // applies the selected colour
  void OnChangedCheck();                       // called by the palette when it has changed
  void OnUseOutline() { Repaint(); }           // call after changing IsUseOutline; the same for the shadow
  void OnUseShadow() { Repaint(); }
  base::Color GetColor(int index) const { return palette_->ColorAt(index).color; }

 private:
  void Paint(Brush& brush, Vec2 size) override;
  Ref<GSUIPaletteObject> palette_;
};

}  // namespace game
