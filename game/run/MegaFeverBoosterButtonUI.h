#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace engine {
class TouchArea;
}

namespace game {

// Dives while it is held. Each time it is shown its gauge fills first. What its author left out is not shown.
class MegaFeverBoosterButtonUI : public Component {
 public:
  Ref<engine::TouchArea> touch;
  Ref<Transform> container;
  Ref<Picture> fill;
  Ref<Transform> rays;
  Ref<GameObject> hand;   // until it is held
  float speed = 0.5f;     // of the gauge, in a second
  float duration = 0.2f;  // seconds of its way back; it takes twice as many to go
  bool followFinger = false;
  Ref<Rect> destination;  // where it then rests

  float Gauge() const { return gauge_; }  // from 0 to 1
  void SetGauge(float left);
  void StartBoost();  // pressed
  void EndBoost();    // released, or empty

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;
  void Follow(Vec2 finger);
  void Leave();

  float gauge_ = 0;
  bool active_ = false;  // held
  Playback wayBack_;
  Vec3 containerScale_ = {1, 1, 1}, raysScale_ = {1, 1, 1};  // as the author has placed them
};

}  // namespace game
