#pragma once
#include "base/Log.h"
#include "game/Game.h"

namespace game {

// The list of missions, over a level that has not begun.
class MissionsTab : public Component {
 public:
  bool missionTabOpen = false;

  void OpenMissionTab() { NotBuilt("the missions tab"); }
  void CloseMissionTab(bool /*lockNavBarFocus*/) {}  // true: the bar's focus stays where it is
};

}  // namespace game
