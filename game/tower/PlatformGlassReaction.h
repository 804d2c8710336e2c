#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// Glass carries the ball once, and shatters. Its children are the pieces that fly.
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

// Below the glass: a ball on fire, or with a boost, goes straight through.
class PlatformGlassReactionTrigger : public Component {
 protected:
  void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
