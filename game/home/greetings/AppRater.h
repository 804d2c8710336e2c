#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {

// Asks the player once for a rating of the game, when a won level leads to the home screen. This build only logs the
// question; a build for phones must open the system's sheet for ratings instead.
class AppRater : public SingletonMB<AppRater>, public SurvivesLevelChange {
 public:
  int minimumGamesPlayed = 10;  // runs that the player must have started before the question
  void LevelWon() override { hasWon_ = true; }

 private:
  void OnStart() override;
  void TryAsk();
  bool hasWon_ = false;  // since the last visit to the home screen
};

// Takes the AppRater's settings from the configuration.
class AppRatingManager : public Component {
  void OnStart() override;
};

}  // namespace game
