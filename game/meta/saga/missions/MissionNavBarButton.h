#pragma once
#include "game/Game.h"

namespace game {

// Shows the missions' tab as soon as there have been missions, and from then on for good.
class MissionNavBarButton : public Component {
 public:
  Ref<GameObject> challengesButton;
  Ref<GameObject> comingSoonButton;  // comes with it, where there is one

  void CheckForNavBarMissionButton();

 private:
  void OnEnabled() override { CheckForNavBarMissionButton(); }
  bool lockEnable_ = false;
};

}  // namespace game
