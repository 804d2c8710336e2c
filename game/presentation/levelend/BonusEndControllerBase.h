#pragma once
#include <vector>

#include "game/Game.h"

namespace game {
class BonusEndPlatformView;

// The stack of multiplier platforms below the finish.
class BonusEndControllerBase : public Component {
 public:
  virtual std::vector<Ref<BonusEndPlatformView>> Create(Vec3 position) = 0;  // once, right after it was copied
  virtual void StartSequence() = 0;                                          // the ball has reached the finish
  virtual void FullComplete() = 0;                                           // it came to rest on the last platform
  virtual void BreakInitialPlatform(bool isBigImpact) = 0;
};

}  // namespace game
