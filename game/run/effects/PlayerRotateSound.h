#pragma once
#include <functional>

#include "game/common/Game.h"

namespace game {
class PlayerController;

// Plays a swoosh while the player turns the view fast: once in each `soundCooldown`, and when the direction changes.
class PlayerRotateSound : public Component {
 public:
  Ref<PlayerController> playerController;  // the source of the drag
  // Replaces `playerController` if something else turns the view; returns the finger's movement in this frame, in
  // screen widths.
  std::function<float()> drag;
  float dragThreshold = 0.03f;  // the slowest movement with a sound, in screen widths per frame
  float soundCooldown = 0.5f;   // seconds

 protected:
  void OnFrame() override;

 private:
  double lastTimePlayed_ = 0;
  int lastDragDirection_ = 1;  // -1 or 1
};

}  // namespace game
