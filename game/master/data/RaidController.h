#pragma once
#include <string>
#include <vector>

#include "base/Time.h"
#include "game/Game.h"

namespace game {

// Makes up what rivals did while the player was away: they damage a building, or break a shield, or take some cash.
// Lies in the tower scene; the VortelMaster asks it.
class RaidController : public Component {
 public:
  // What has come since the last time is in the player's record when this returns. The first raids of a start open the
  // timeline, later ones show a notice, which nobody would see behind an open timeline: that one is filled anew.
  void CheckRaid(bool isTimelineOpen = false);
  void DebugForceNextAttack() { forceNextRaid_ = true; }
  void DebugForceNextSteal() { forceNextSteal_ = true; }
  static void Forget();  // the game starts again

 private:
  // Both give the notice of the last one, or nothing.
  std::string TryAttack(const std::vector<Date>& times);
  std::string TrySteal(const std::vector<Date>& times);
  inline static bool _isFirstLaunchTriggerTimeline = false;
  bool forceNextRaid_ = false, forceNextSteal_ = false;
};

}  // namespace game
