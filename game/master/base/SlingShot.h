#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// The slingshot below a rival's island. It bends as far as its ball is pulled, and springs back.
class SlingShot : public Component {
 public:
  Ref<Transform> fork, pouch;  // placed by the author
  void Idle();
  void Attack();  // pulls for 0.33 s and lets go

 private:
  void Bend(float way);
  Playback bend_;
};

}  // namespace game
