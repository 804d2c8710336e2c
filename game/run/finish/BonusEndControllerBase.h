#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {
class BonusEndPlatformView;

// The finish and the multiplier platforms below it.
class BonusEndControllerBase : public Component {
 public:
  // Builds the finish at `position`, and the other platforms below it. Call once, right after creating this object
  // from its template.
  virtual std::vector<Ref<BonusEndPlatformView>> Create(Vec3 position) = 0;
  virtual void StartSequence() = 0;  // call when the ball has reached the finish
  virtual void FullComplete() = 0;   // call when the ball has landed on the last platform
  virtual void BreakInitialPlatform(bool isBigImpact) = 0;
};

}  // namespace game
