#pragma once
#include "game/Game.h"

namespace game {
class MissionsPanel;

// The list of missions, over a level that has not begun.
class MissionsTab : public Component {
 public:
  static constexpr const char* popup = "challenges";

  Ref<MissionsPanel> panel;  // while its popup is there; a scene without that has it itself
  bool missionTabOpen = false;

  void OpenMissionTab();
  void CloseMissionTab(bool lockNavBarFocus);  // true: the bar's focus stays where it is
  void RefreshNewMissionSign();                // on the tab of the navigation bar

 private:
  void ShowMissions(MissionsPanel& list);
  void TabClosed();
  static void HideRaceOffer();
  static void OfferRaceAgain();
};

}  // namespace game
