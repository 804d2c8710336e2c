#pragma once
#include "base/Event.h"
#include "game/common/Game.h"
#include "game/parts/popups/GamePopupRequests.h"

namespace game {
class MissionsPanel;

// The list of missions, over a level that has not begun.
class MissionsTab : public Component {
 public:
  static constexpr const char* popup = GamePopupRequests::Missions;

  // The list in the open popup, null while the popup is closed. In a scene without this popup, set it to a list of the
  // scene.
  Ref<MissionsPanel> panel;
  bool missionTabOpen = false;
  inline static Event<bool> OnMissionTabStatusChanged;  // true: open

  void OpenMissionTab();
  // If this happens in a level, the navigation bar selects its play tab again, unless `lockNavBarFocus` is true.
  void CloseMissionTab(bool lockNavBarFocus);
  // Updates the sign on the tab of the navigation bar. `reports`: reports a new mission to analytics.
  void RefreshNewMissionSign(bool reports = true);

 private:
  void ShowMissions(MissionsPanel& list);
  void TabClosed();
};

}  // namespace game
