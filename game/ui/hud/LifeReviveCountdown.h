#pragma once
#include "game/Game.h"

namespace game {

// Counts down after the extra life was used, and then lets the ball go on. Its object is there only meanwhile, but its
// author leaves it on: one that never woke hears of no life.
class LifeReviveCountdown : public Component {
 public:
  int timeToRevive = 3;      // seconds
  Ref<Label> countdownText;  // may be missing

  void Show();  // by itself with each life that is used; nothing without an attempt
  void SuspendForLevelTransition();
  void ResetForNewLevel() { SuspendForLevelTransition(); }
  void Revive();  // now, without the rest of the countdown

 private:
  void OnCreated() override;
  void OnFrame() override;
  void ShowSeconds();

  float timer_ = 0;
  bool isReviving_ = false;
  int attemptGeneration_ = 0;  // what ends with it, is not revived
};

}  // namespace game
