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

  const Ref<GSUIPaletteObject>& Palette() const { return palette_; }
  void SetPalette(GSUIPaletteObject& shared);  // followed from its next change on
  void SetData(const std::string& text);       // also the key, with useKey
  void SetTextWithKey(const std::string& text);

  // Take what is selected now, also when the fields above say that the palette does not count.
  void OnColorChanged();
  void OnFontChanged();
  void OnChangedCheck();  // the palette has changed: takes what does count

  // What the palette has at a place.
  base::Color GetColor(int index) const { return palette_->ColorAt(index).color; }
  const std::string& GetFont(int index) const { return palette_->FontAt(index).font; }
  float GetFontSize(int index) const { return palette_->FontAt(index).size; }
  float GetFontSizeMin(int index) const { return palette_->FontAt(index).sizeMin; }
  float GetFontSizeMax(int index) const { return palette_->FontAt(index).sizeMax; }

 private:
  Ref<GSUIPaletteObject> palette_;
};

}  // namespace game
