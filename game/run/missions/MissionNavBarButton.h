#pragma once
#include "game/common/Game.h"

namespace game {

// Shows the missions' tab once the first missions are unlocked, and at each later start. Does nothing if the
// configuration has no missions.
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
