#pragma once
#include "game/common/Game.h"

namespace game {

// Counts down after an extra life was used, then lets the ball continue. Active only during the countdown. Place it
// active in the scene: it subscribes when it is created.
class LifeReviveCountdown : public Component {
 public:
  int timeToRevive = 3;      // seconds
  Ref<Label> countdownText;  // may be null

  void Show();  // called automatically when a life is used; does nothing if no attempt is running
  void SuspendForLevelTransition();
  void ResetForNewLevel() { SuspendForLevelTransition(); }
  void Revive();  // immediately, without the rest of the countdown

 private:
  void OnCreated() override;
  void OnFrame() override;
  void ShowSeconds();

  float timer_ = 0;
  bool isReviving_ = false;
  int attemptGeneration_ = 0;  // the countdown only revives the attempt in which it began
};

}  // namespace game
