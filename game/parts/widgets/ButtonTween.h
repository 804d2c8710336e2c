#pragma once
#include "engine/ui/Rect.h"
#include "game/common/Game.h"

namespace game {

// Shrinks its target while a finger is on this object.
class ButtonTween : public Element {
 public:
  Ref<Transform> target;  // null: this object

  bool TakesTouches() const override { return true; }
  void OnPress(Vec2) override;
  void OnRelease(Vec2, bool) override { ScaleTo(normalScale_); }
  void OnTouchCancelled() override { ScaleTo(normalScale_); }

 private:
  void OnCreated() override;
  void ScaleTo(Vec3 scale);
  Vec3 normalScale_;
};

}  // namespace game
