#pragma once
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {
class mc;

// Lets rings give way under the ball: tells their shader where and how hard it bounced.
class PlatformBounceController : public SingletonMB<PlatformBounceController> {
 public:
  float amplitudeMult = 3;
  float xRadius = 10, yRadius = 3, zRadius = 10;  // how far round the place it reaches
  float bounceSpeed = 30;
  bool blinksAtDeath = false;  // the piece that ended the run, so that the player sees why

  float GetForceFactor();

 protected:
  void OnStart() override;
  void OnLateFrame() override;

 private:
  Vec3 HitPlace(const Transform& piece) const;
  float Amplitude() const;

  Ref<mc> mc_;
  double failedAt_ = -1;  // while the ball lies dead and the piece blinks
  double wasOnFever_ = 0;
};

}  // namespace game
