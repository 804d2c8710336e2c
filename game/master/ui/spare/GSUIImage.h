#pragma once
#include "engine/ui/Picture.h"
#include "game/master/ui/spare/GSUIPaletteObject.h"

namespace game {

// A picture in the colour of a palette.
class GSUIImage : public Picture {
 public:
  int selectedColorPaletteIndex = 0;
  bool IsUseColorPalette = true;

  void SetPalette(GSUIPaletteObject& shared);  // after the fields above

 private:
  void OnChangedCheck();
  Ref<GSUIPaletteObject> palette_;
};

}  // namespace game
