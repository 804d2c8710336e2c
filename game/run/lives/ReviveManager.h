#pragma once
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// Offers the player to continue after a failure, in the popup "revive". A scene without that popup needs a
// ReviveViewSimple, which subscribes to OnShow and OnHide. The first failure in a mission shows a MissionReviveScreen
// instead. The extra life that the player can get before a level is another feature, see AudioRvButton.
class ReviveManager : public SingletonMB<ReviveManager> {
 public:
  Event<> OnShow, OnHide;
  Event<> OnRevive;              // the player continues
  Event<> OnRestart;             // the player starts again
  Event<> OnReviveAdError;       // the player has not watched the video for the revive to its end
  Event<> OnManualHideRVButton;  // the player has revived in a mission

  int RemainingRevives = 0;     // how many offers are left in this level; later levels may have no limit
  float secondsToSeeDeath = 0;  // seconds between a failure and the offer, also in missions

  void Show();
  void Hide();
  void TriggerRevive(bool success);
  void TriggerRevive();
  void Restart();
  void ManualRVButtonHide() { OnManualHideRVButton.Raise(); }

  // Call when the player starts again instead of reviving. Each does nothing in levels of other types.
  void RefreshExoticLevelTestData();  // see LevelChoice::TryAgain
  void RefreshMissionTestData();      // repeats a mission, or leaves it if players have no button for leaving missions

 private:
  void OnCreated() override;
  void Offer();

  Playback offer_;  // the delayed offer
};

}  // namespace game
