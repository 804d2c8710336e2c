#pragma once
#include <string>

#include "engine/ui/Label.h"
#include "game/master/ui/spare/GSUIPaletteObject.h"

namespace game {

// A text in the colour and the font of a palette. It may remember the key of what it shows.
class GSUIText : public Label {
 public:
  int selectedColorPaletteIndex = 0, selectedFontPaletteIndex = 0;
  bool IsUseColorPalette = true, IsUseFontPalette = true;
  bool useKey = false;
  std::string key;

  void SetPalette(GSUIPaletteObject& shared);  // after the fields above
  void SetData(const std::string& text);       // also the key, with useKey
  void SetTextWithKey(const std::string& text);

 private:
  void OnChangedCheck();
  Ref<GSUIPaletteObject> palette_;
};

}  // namespace game
