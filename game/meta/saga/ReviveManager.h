#pragma once
#include "base/Event.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {
class ReviveViewSimple;

// Offers to go on after a failure.
class ReviveManager : public SingletonMB<ReviveManager> {
 public:
  Event<> OnShow, OnHide;
  Event<> OnRevive;         // the player goes on
  Event<> OnRestart;        // the player starts again
  Event<> OnReviveAdError;  // the video for it failed

  Ref<ReviveViewSimple> view;  // while the popup "revive" is there
  int RemainingRevives = 0;    // offers that are left in this level

  void Show();
  void Hide();
  void TriggerRevive(bool success);
  void TriggerRevive();
  void Restart();

  // A failed bonus or boss level is left, and so is a mission level.
  void RefreshExoticLevelTestData();
  void RefreshMissionTestData();

 private:
  void OnCreated() override;
};

}  // namespace game
