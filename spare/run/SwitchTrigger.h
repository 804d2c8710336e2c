#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {
class PlatformSwitchReaction;
class SwitchColorLerp;

// A switch that the ball operates once, by flying through it.
class SwitchTrigger : public Component {
 public:
  Ref<PlatformSwitchReaction> platformSwitchReaction;
  std::vector<Ref<SwitchColorLerp>> colorSwitches;
  std::vector<Ref<Transform>> handles;
  float duration = 0.25f;
  float angle = 45;
  int direction = 1;

 protected:
  void OnTriggerEnter(Collider& other) override;

 private:
  bool used_ = false;
};

}  // namespace game
