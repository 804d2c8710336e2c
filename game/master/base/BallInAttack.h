#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace engine {
class Animator;
}

namespace game {

// The ball in the slingshot, and on its way to a building.
class BallInAttack : public Component {
 public:
  // ---- placed by the author ----
  Ref<Particles> psSplash;
  Ref<GameObject> speedUp, launched;  // lines round it, and its trail; may be missing
  Ref<GameObject> mesh;
  Ref<engine::Animator> anim;  // of the mesh

  void Init();      // back into the pouch
  void Launched();  // it leaves a trail
  void SpeedUp();
  void Splash();  // it bursts
  void Shake();   // it spins, slower and slower

 private:
  void OnEnabled() override { Init(); }
  void OnFrame() override;
  bool isShake_ = false;
  Vec3 rotDirection_;  // of its spin
};

}  // namespace game
