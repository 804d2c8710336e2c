#pragma once
#include "base/Event.h"
#include "engine/ui/Rect.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {
class WorldV3CameraController;

// Touches on the map: taps, swipes and drags of the camera. Lies below everything else on its canvas.
class WorldV3MapInputController : public SingletonMB<WorldV3MapInputController, Element> {
 public:
  // ---- set in the scene ----
  Ref<WorldV3CameraController> camera;
  float maxDistanceForTap = 576, minDistanceForSwipe = 8100;  // squared, in units of the canvas

  Event<Vec2> Click;  // the touched point of the map, in the world
  Event<int> Swipe;   // 1: to the left, for content on the right; -1: any other direction

 private:
  bool TakesTouches() const override { return true; }
  bool TakesDrag(Vec2) const override { return true; }  // also for a drag that begins on a mark
  void OnPress(Vec2 point) override;
  void OnDrag(Vec2 point, Vec2 moved) override;
  void OnRelease(Vec2 point, bool inside) override;
  void OnTouchCancelled() override;

  Vec2 downPosition_, swiped_;
  bool isTap_ = false;
};

}  // namespace game
