#pragma once
#include "game/Game.h"

namespace game {
struct Mission;

// Tells what to do in a mission level, before the first one.
class MissionObjectiveScreen : public Component {
 public:
  Ref<Label> task;
  Ref<Picture> reward;
  Ref<Label> rewardQuantity, rewardEffect;
  Ref<Button> playButton;  // closes it

  void Show(const Mission& mission, int objective);

 private:
  void OnCreated() override;
};

}  // namespace game
