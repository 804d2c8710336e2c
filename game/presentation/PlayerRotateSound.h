#pragma once
#include <functional>

#include "game/Game.h"

namespace game {
class PlayerController;

// Plays a swoosh when the player turns the view, and again when the direction changes.
class PlayerRotateSound : public Component {
 public:
  Ref<PlayerController> playerController;  // the source of the drag
  std::function<float()> drag;             // of the finger in this frame, in screen widths; where others turn the view
  float dragThreshold = 0.03f;
  float soundCooldown = 0.5f;

 protected:
  void OnFrame() override;

 private:
  double lastTimePlayed_ = 0;
  int lastDragDirection_ = 1;  // -1, 0 or 1
};

}  // namespace game
