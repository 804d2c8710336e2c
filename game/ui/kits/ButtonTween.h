#pragma once
#include <optional>

#include "engine/ui/Rect.h"
#include "game/Game.h"

namespace game {

// Makes something smaller while a finger is on this object.
class ButtonTween : public Element {
 public:
  Ref<Transform> target;  // none: its own object

  bool TakesTouches() const override { return true; }
  void OnPress(Vec2) override;
  void OnRelease(Vec2, bool) override { ScaleBack(); }
  void OnTouchCancelled() override { ScaleBack(); }

 private:
  void OnCreated() override;
  void ScaleBack();
  void ScaleTo(Vec3 scale);
  std::optional<Vec3> normalScale_;  // at the first press: it may have popped up since it was created
};

}  // namespace game
