#pragma once
#include "game/common/Game.h"

namespace game {

// Makes the button on its object leave the mission.
class LeaveMissionButton : public Component {
 public:
  void LeaveMissionButtonClicked();

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;  // the back key does the same
};

}  // namespace game
