#pragma once
#include "engine/ui/Rect.h"
#include "game/common/Game.h"

namespace game {

// Lays out a popup's content in units of a reference screen, and scales the content to fill its parent. Large popups
// thus grow and shrink with the screen.
class PopupContentScale : public Element {
 public:
  Vec2 referenceResolution = {1080, 1920};
  float matchWidthOrHeight = 1;  // 0 follows the width, 1 the height
  float largest = 100;           // upper limit of the scale; 1 for content that needs the full 1080 units of width
  float leastHeight = 1;         // smallest height of the content, in its own units
  Ref<Rect> content;             // fills its parent; null: this element

  void Refresh() { Arranges(Area().Size()); }  // immediately; otherwise done when enabled and at the end of each frame

 private:
  void OnEnabled() override { Refresh(); }
  void OnLateFrame() override { Refresh(); }  // the settings may have changed
  void Arranges(Vec2 size) override;
  void Fill(Rect& area, Vec2 room) const;
};

}  // namespace game
