#pragma once
#include "game/Game.h"
#include "game/ui/popups/GamePopupRequests.h"

namespace game {
class MissionsPanel;

// The list of missions, over a level that has not begun.
class MissionsTab : public Component {
 public:
  static constexpr const char* popup = GamePopupRequests::Missions;

  Ref<MissionsPanel> panel;  // null unless its popup is open; set it only in a scene without this popup
  bool missionTabOpen = false;

  void OpenMissionTab();
  void CloseMissionTab(bool lockNavBarFocus);  // true: the navigation bar keeps its focus
  void RefreshNewMissionSign();                // updates the sign on the tab of the navigation bar

 private:
  void ShowMissions(MissionsPanel& list);
  void TabClosed();
  static void HideRaceOffer();
  static void OfferRaceAgain();
};

}  // namespace game
