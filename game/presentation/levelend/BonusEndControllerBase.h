#pragma once
#include <vector>

#include "game/Game.h"

namespace game {
class BonusEndPlatformView;

// The stack of multiplier platforms below the finish.
class BonusEndControllerBase : public Component {
 public:
  // Builds the platforms below `position`. Call once, right after creating this object from its template.
  virtual std::vector<Ref<BonusEndPlatformView>> Create(Vec3 position) = 0;
  virtual void StartSequence() = 0;  // call when the ball has reached the finish
  virtual void FullComplete() = 0;   // call when the ball rests on the last platform
  virtual void BreakInitialPlatform(bool isBigImpact) = 0;
};

}  // namespace game
