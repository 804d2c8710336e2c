#pragma once
#include <string>
#include <vector>

#include "game/Game.h"

namespace game {
class GroupBreakTrigger;
class PlatformGlassReaction;

// A platform that breaks after some hits. Place one on each surface that the ball can touch. They all report to the
// same component on the ring or below it, which holds the values below.
class PlatformCracked : public Component {
 public:
  Ref<PlatformCracked> platformCrackGroupManager;  // this component if null

  std::vector<Ref<PlatformGlassReaction>> platformGlassReaction;  // breaks together with it
  std::vector<Ref<Transform>> movingCells;                        // tremble at a hit
  std::vector<std::string> audioClips;                            // by the number of hits left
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

// Place it around such a platform: a ball in fever, or with a boost, goes straight through.
class PlatformCrackedReactionTrigger : public Component {
 public:
  Ref<PlatformCracked> platformCrackedGroupManager;

 protected:
  void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
