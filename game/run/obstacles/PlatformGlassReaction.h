#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {

// Glass on which the ball can bounce once; then it shatters. Its children are the flying pieces.
class PlatformGlassReaction : public Component {
 public:
  void BreakGlass(bool withSound);
  bool IsBroken() const { return isBroken_; }

 protected:
  void OnContactBegin(const Contact& contact) override;

 private:
  Routine Shatter();
  bool isBroken_ = false;
};

// Breaks the glass before a ball in fever or with a boost touches it, so that the ball falls through without a bounce.
// Place it on a child of the glass, with a trigger collider that reaches above the glass.
class PlatformGlassReactionTrigger : public Component {
 protected:
  void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
