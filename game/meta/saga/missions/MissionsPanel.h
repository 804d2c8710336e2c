#pragma once
#include <vector>

#include "game/Game.h"

namespace game {
class MissionButton;
class MissionsManager;

// The content of the missions tab: the missions on offer, and the next locked ones.
class MissionsPanel : public Component {
 public:
  std::vector<Ref<MissionButton>> allMissionButtons;
  Ref<GameObject> introduction, allMissionCompletedVisual;  // at most one of them is shown
  Ref<GameObject> onboardingHandVisual;
  Ref<Button> closeButton;

  void Show(MissionsManager& missions, bool isFirstTime);
  int RefreshAllMissionButtons(MissionsManager& missions);  // returns the number of filled buttons

 private:
  void OnCreated() override;
};

}  // namespace game
