#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {
class mc;

// Makes rings bend under the ball: passes the position and the strength of each bounce to their shader.
class PlatformBounceController : public SingletonMB<PlatformBounceController> {
 public:
  float amplitudeMult = 3;
  float xRadius = 10, yRadius = 3, zRadius = 10;  // size of the area that bends
  float bounceSpeed = 30;
  bool blinksAtDeath = false;  // makes the deadly piece blink, so that the player sees the cause

  float GetForceFactor();

 protected:
  void OnStart() override;
  void OnLateFrame() override;

 private:
  Vec3 HitPlace(const Transform& piece) const;
  float Amplitude() const;

  Ref<mc> mc_;
  double failedAt_ = -1;  // time of the ball's death; -1 while the ball lives, or without `blinksAtDeath`
  double wasOnFever_ = 0;
};

}  // namespace game
