#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace engine {
class TouchArea;
}

namespace game {

// While the player holds this button, the ball falls and breaks every ring. The gauge is full each time the button
// appears. Members may be null.
class MegaFeverBoosterButtonUI : public Component {
 public:
  Ref<engine::TouchArea> touch;
  Ref<Transform> container;
  Ref<Picture> fill;
  Ref<Transform> rays;
  Ref<GameObject> hand;   // shown until the player holds the button
  float speed = 0.5f;     // share of the gauge that is used up per second
  float duration = 0.2f;  // seconds to return to `destination`; disappearing takes twice as long
  bool followFinger = false;
  Ref<Rect> destination;  // where the button rests

  float Gauge() const { return gauge_; }  // from 0 to 1
  void SetGauge(float left);
  void StartBoost();  // the player presses the button
  void EndBoost();    // the player releases the button, or the gauge is empty

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;
  void Follow(Vec2 finger);
  void Leave();

  float gauge_ = 0;
  bool active_ = false;  // true while the player holds the button
  Playback wayBack_;
  Vec3 containerScale_ = {1, 1, 1}, raysScale_ = {1, 1, 1};  // as placed in the scene
};

}  // namespace game
