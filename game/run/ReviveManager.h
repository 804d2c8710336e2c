#pragma once
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Offers the player to go on after a failure, in the popup "revive". A scene without that popup needs a
// ReviveViewSimple, which subscribes to OnShow and OnHide.
class ReviveManager : public SingletonMB<ReviveManager> {
 public:
  Event<> OnShow, OnHide;
  Event<> OnRevive;              // the player goes on
  Event<> OnRestart;             // the player starts again
  Event<> OnReviveAdError;       // the video for it failed
  Event<> OnManualHideRVButton;  // the player has revived in another way

  int RemainingRevives = 0;     // offers that are left in this level
  float secondsToSeeDeath = 0;  // delay before any offer, also that of a mission

  void Show();
  void Hide();
  void TriggerRevive(bool success);
  void TriggerRevive();
  void Restart();
  void ManualRVButtonHide() { OnManualHideRVButton.Raise(); }

  // A failed bonus or boss level is left, and so is a mission level.
  void RefreshExoticLevelTestData();
  void RefreshMissionTestData();

 private:
  void OnCreated() override;
  void Offer();

  Playback offer_;  // the delayed offer
};

}  // namespace game
