#pragma once
#include <string>
#include <vector>

#include "game/Game.h"

namespace game {
class GroupBreakTrigger;
class PlatformGlassReaction;

// A platform that breaks when it has been hit often enough. Put one on each surface that the ball can touch; they all
// report to the same one, which has the values below. It stands on the ring or below it.
class PlatformCracked : public Component {
 public:
  Ref<PlatformCracked> platformCrackGroupManager;  // itself when none is given

  std::vector<Ref<PlatformGlassReaction>> platformGlassReaction;  // breaks together with it
  std::vector<Ref<Transform>> movingCells;                        // tremble at a hit
  std::vector<std::string> audioClips;                            // by the hits that are left
  Ref<GameObject> fallingParts_FX;                                // appears with the first hit
  Ref<GroupBreakTrigger> groupBreakTrigger;
  int hitCount = 1;  // hits before the one that breaks it

  void BreakCrackedPart(bool force);

 protected:
  void OnContactBegin(const Contact& contact) override;

 private:
  void React();
  void Break();
  double lastHit_ = -1;
  bool isBroken_ = false;
};

// Around such a platform: a ball on fire, or with a boost, goes straight through.
class PlatformCrackedReactionTrigger : public Component {
 public:
  Ref<PlatformCracked> platformCrackedGroupManager;

 protected:
  void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
