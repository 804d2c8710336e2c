#pragma once
#include <string>
#include <vector>

#include "base/Time.h"
#include "game/common/Game.h"
#include "game/common/helpers/OfPlayer.h"

namespace game {

// Generates the raids of rivals during the player's absence: damaged buildings, broken shields and stolen cash. Belongs
// in the tower scene. VortelMaster calls it.
class RaidController : public Component {
 public:
  // Generates the raids of the time since the last call that has generated any, and adds them to PlayerInfo before it
  // returns. Does nothing while the ball plays by itself (IsAutoPlayRequested). The first raids after a program start
  // open PanelTimeline, the list of raids. Later raids show a notice. If the list is open already, it is refreshed
  // instead.
  void CheckRaid(bool isTimelineOpen = false);
  void DebugForceNextAttack() { forceNextRaid_ = true; }

  // ---- for callers outside this game ----
  void DebugForceNextSteal() { forceNextSteal_ = true; }

 private:
  // Return the notice of the last raid, or an empty text.
  std::string TryAttack(const std::vector<Date>& times);
  std::string TrySteal(const std::vector<Date>& times);
  inline static OfPlayer<bool> _isFirstLaunchTriggerTimeline;
  bool forceNextRaid_ = false, forceNextSteal_ = false;
};

}  // namespace game
