#pragma once
#include "base/Event.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Offers to go on after a failure.
class ReviveManager : public SingletonMB<ReviveManager> {
 public:
  Event<> OnShow, OnHide;
  Event<> OnRevive;         // the player goes on
  Event<> OnRestart;        // the player starts again
  Event<> OnReviveAdError;  // the video for it failed

  int RemainingRevives = 0;

  void Show() { OnShow.Raise(); }
  void Hide() { OnHide.Raise(); }
};

}  // namespace game
