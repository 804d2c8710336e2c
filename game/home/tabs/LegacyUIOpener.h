#pragma once
#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {

// When the level is ready, opens what the player has asked for on the map: a video, the shop, the settings, the
// missions or the leagues.
class LegacyUIOpener : public Component, public SurvivesLevelChange {
 public:
  void CompleteGameplayEntry(bool coldLoad);  // `coldLoad`: the scene was loaded just now
  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::GameplayEntry; }
  void SuspendForLevelTransition() override;
  void CompleteLevelPreparation() override { CompleteGameplayEntry(false); }
  // OpenLeagueTab and RVPlayed do nothing if the player has left the level.
  void OpenLeagueTab();
  void RVPlayed(bool success);  // result of the video before the level; if it failed, the player returns to the map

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
