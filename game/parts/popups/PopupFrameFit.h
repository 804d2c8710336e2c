#pragma once
#include "engine/ui/Rect.h"
#include "game/common/Game.h"

namespace game {

// Scales a popup's content so that it fits into this element on every screen.
class PopupFrameFit : public Element {
 public:
  Ref<Rect> content;
  Vec2 designSize = {1032, 1001};  // of the content

 private:
  void Arranges(Vec2 size) override;
};

}  // namespace game
