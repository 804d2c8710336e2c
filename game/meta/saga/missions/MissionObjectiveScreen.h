#pragma once
#include "game/Game.h"

namespace game {
struct Mission;

// Explains the task before the player's first mission.
class MissionObjectiveScreen : public Component {
 public:
  Ref<Label> task;
  Ref<Picture> reward;
  Ref<Label> rewardQuantity, rewardEffect;
  Ref<Button> playButton;  // closes the screen

  void Show(const Mission& mission, int objective);

 private:
  void OnCreated() override;
};

}  // namespace game
