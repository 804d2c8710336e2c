#pragma once
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Asks the player once whether he likes the game, on the home screen. The phone has a sheet of its own for it; here is
// none, and the log tells when it would come.
class AppRater : public SingletonMB<AppRater> {
 public:
  int minimumGamesPlayed = 10;  // before it may ask

 private:
  void OnStart() override;
  void TryAsk();
};

// Lets the configuration say when the AppRater may ask.
class AppRatingManager : public Component {
  void OnStart() override;
};

}  // namespace game
