#pragma once
#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"

namespace game {

// Opens what the map requested when a level is entered: a video first, the shop, or the settings.
class LegacyUIOpener : public Component, public SurvivesLevelChange {
 public:
  void CompleteGameplayEntry(bool coldLoad);
  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::GameplayEntry; }
  void SuspendForLevelTransition() override;
  void CompleteLevelPreparation() override { CompleteGameplayEntry(false); }
  // Both do nothing if the player has left the level.
  void OpenLeagueTab();
  void RVPlayed(bool success);  // result of the video for the level; a failure leads back to the map

 protected:
  void OnStart() override;
  void OnDestroyed() override { SuspendForLevelTransition(); }

 private:
  void PlayVideo();

  Turn entry_;
  Playback entryDelay_;
  bool entrySuspended_ = false;
};

}  // namespace game
