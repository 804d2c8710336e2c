#pragma once
#include "game/Game.h"

namespace game {

// Makes the button on its object give up the mission.
class LeaveMissionButton : public Component {
 private:
  void OnCreated() override;
  void OnEnabled() override;
  void LeaveMissionButtonClicked();
};

}  // namespace game
