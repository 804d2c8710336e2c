#pragma once
#include <string>

#include "engine/ui/Label.h"
#include "spare/parts/GSUIPaletteObject.h"

namespace game {

// A text in a colour and font of a palette. It can store the key of its text.
class GSUIText : public Label {
 public:
  int selectedColorPaletteIndex = 0, selectedFontPaletteIndex = 0;
  bool IsUseColorPalette = true, IsUseFontPalette = true;
  bool useKey = false;
  std::string key;

  const Ref<GSUIPaletteObject>& Palette() const { return palette_; }
  void SetPalette(GSUIPaletteObject& shared);  // takes effect when `shared` next raises OnChanged
  void SetData(const std::string& text);       // with `useKey`, also stores `text` as `key`
  void SetTextWithKey(const std::string& text);

  // Apply the selection, even if IsUseColorPalette or IsUseFontPalette is false.
  void OnColorChanged();
  void OnFontChanged();
  void OnChangedCheck();  // called by the palette when it has changed: applies what is enabled

  // Values of the palette at `index`.
  base::Color GetColor(int index) const { return palette_->ColorAt(index).color; }
  const std::string& GetFont(int index) const { return palette_->FontAt(index).font; }
  float GetFontSize(int index) const { return palette_->FontAt(index).size; }
  float GetFontSizeMin(int index) const { return palette_->FontAt(index).sizeMin; }
  float GetFontSizeMax(int index) const { return palette_->FontAt(index).sizeMax; }

 private:
  Ref<GSUIPaletteObject> palette_;
};

}  // namespace game
