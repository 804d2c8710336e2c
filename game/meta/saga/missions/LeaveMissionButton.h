#pragma once
#include "game/Game.h"

namespace game {

// Makes the button on its object give up the mission.
class LeaveMissionButton : public Component {
 public:
  void LeaveMissionButtonClicked();

 private:
  void OnCreated() override;
  void OnEnabled() override;
};

}  // namespace game
