#pragma once
#include "game/Game.h"

namespace game {

// Shows the missions' tab when the first missions are unlocked, and never hides it again.
class MissionNavBarButton : public Component {
 public:
  Ref<GameObject> challengesButton;
  Ref<GameObject> comingSoonButton;  // shown together with the tab; may be null

  void CheckForNavBarMissionButton();

 private:
  void OnEnabled() override { CheckForNavBarMissionButton(); }
  bool lockEnable_ = false;
};

}  // namespace game
