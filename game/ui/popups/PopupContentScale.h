#pragma once
#include "engine/ui/Rect.h"
#include "game/Game.h"

namespace game {

// Lays out a popup's content in units of a reference screen, and scales it so that it fills what it lies in: large
// popups grow and shrink with the screen.
class PopupContentScale : public Element {
 public:
  Vec2 referenceResolution = {1080, 1920};
  float matchWidthOrHeight = 1;  // 0 follows the width, 1 the height
  float largest = 100;           // for content that is as wide as the reference screen
  float leastHeight = 1;         // of the content, in its own units
  Ref<Rect> content;             // fills its own parent; none: this element itself

  void Refresh() { Arranges(Area().Size()); }  // at once; otherwise when it wakes up, and at the end of each frame

 private:
  void OnEnabled() override { Refresh(); }
  void OnLateFrame() override { Refresh(); }  // somebody may have set another value
  void Arranges(Vec2 size) override;
  void Fill(Rect& area, Vec2 room) const;
};

}  // namespace game
