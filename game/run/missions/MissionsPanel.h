#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {
class MissionButton;
class MissionsManager;

// The content of the missions tab: the missions on offer, and the next locked ones.
class MissionsPanel : public Component {
 public:
  std::vector<Ref<MissionButton>> allMissionButtons;
  // Shown in place of each other: `allMissionCompletedVisual` if all missions are completed, else `introduction`.
  Ref<GameObject> introduction, allMissionCompletedVisual;
  Ref<GameObject> onboardingHandVisual;
  Ref<Button> closeButton;

  void Show(MissionsManager& missions, bool isFirstTime);
  int RefreshAllMissionButtons(MissionsManager& missions);  // returns the number of filled buttons

 private:
  void OnCreated() override;
};

}  // namespace game
