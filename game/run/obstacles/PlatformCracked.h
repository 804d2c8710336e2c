#pragma once
#include <string>
#include <vector>

#include "game/common/Game.h"

namespace game {
class GroupBreakTrigger;
class PlatformGlassReaction;

// A platform that breaks after some hits. Place one on each surface that the ball can touch. One of these components
// counts the hits of all, and only its values below are used.
class PlatformCracked : public Component {
 public:
  Ref<PlatformCracked> platformCrackGroupManager;  // the component that counts the hits; if null, this one

  std::vector<Ref<PlatformGlassReaction>> platformGlassReaction;  // breaks together with the platform
  std::vector<Ref<Transform>> movingCells;                        // tremble at a hit
  std::vector<std::string> audioClips;                            // indexes are the number of hits left
  Ref<GameObject> fallingParts_FX;                                // shown from the first hit on
  Ref<GroupBreakTrigger> groupBreakTrigger;
  int hitCount = 1;  // number of hits before the hit that breaks the platform

  void BreakCrackedPart(bool force);

 protected:
  void OnContactBegin(const Contact& contact) override;

 private:
  void React();
  void Break();
  double lastHit_ = -1;
  bool isBroken_ = false;
};

// Place it around a cracked platform, so that a ball in fever or with a boost falls directly through it.
class PlatformCrackedReactionTrigger : public Component {
 public:
  Ref<PlatformCracked> platformCrackedGroupManager;

 protected:
  void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
