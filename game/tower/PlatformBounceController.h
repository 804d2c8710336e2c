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

  float GetForceFactor();

 protected:
  void OnStart() override;
  void OnLateFrame() override;

 private:
  Ref<mc> _mc;
  double _wasOnFever = 0;
};

}  // namespace game
