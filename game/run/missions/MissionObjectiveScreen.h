#pragma once
#include "game/common/Game.h"

namespace game {
struct Mission;

// Explains the task at the start of each mission, until the player has finished or left one.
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
