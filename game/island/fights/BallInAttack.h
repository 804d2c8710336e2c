#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace engine {
class Animator;
}

namespace game {

// The ball in the slingshot, and on its flight to a building.
class BallInAttack : public Component {
 public:
  // ---- set in the scene ----
  Ref<Particles> psSplash;
  Ref<GameObject> speedUp, launched;  // speed lines and trail; may be null
  Ref<GameObject> mesh;
  Ref<engine::Animator> anim;  // of `mesh`

  void Init();      // returns the ball to the slingshot
  void Launched();  // shows the trail
  void SpeedUp();
  void Splash();  // the ball bursts
  void Shake();   // spins the flying ball, more and more slowly

 private:
  void OnEnabled() override { Init(); }
  void OnFrame() override;
  bool isShake_ = false;
  Vec3 rotDirection_;  // axis of the spin
};

}  // namespace game
