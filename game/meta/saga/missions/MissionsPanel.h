#pragma once
#include <vector>

#include "game/Game.h"

namespace game {
class MissionButton;
class MissionsManager;

// What the missions tab shows: the missions on offer, and the next ones to come.
class MissionsPanel : public Component {
 public:
  std::vector<Ref<MissionButton>> allMissionButtons;
  Ref<GameObject> introduction, allMissionCompletedVisual;  // one of them
  Ref<GameObject> onboardingHandVisual;
  Ref<Button> closeButton;

  void Show(MissionsManager& missions, bool isFirstTime);
  int RefreshAllMissionButtons(MissionsManager& missions);  // how many buttons are there

 private:
  void OnCreated() override;
};

}  // namespace game
