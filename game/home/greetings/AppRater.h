#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// Asks the player once, on the home screen, for a rating of the game. This build only logs the question; a build for
// phones must open the system's sheet for ratings instead.
class AppRater : public SingletonMB<AppRater> {
 public:
  int minimumGamesPlayed = 10;  // runs that the player must have started before the question

 private:
  void OnStart() override;
  void TryAsk();
};

// Takes the AppRater's settings from the configuration.
class AppRatingManager : public Component {
  void OnStart() override;
};

}  // namespace game
