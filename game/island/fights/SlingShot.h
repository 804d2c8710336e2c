#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// The slingshot in front of a rival's island. It bends when the ball is pulled, and springs back.
class SlingShot : public Component {
 public:
  Ref<Transform> fork, pouch;  // set in the scene
  void Idle();
  void Attack();  // pulls for 0.33 s, then releases

 private:
  void Bend(float way);
  Playback bend_;
};

}  // namespace game
