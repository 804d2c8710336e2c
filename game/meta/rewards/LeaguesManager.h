#pragma once
#include "base/Log.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// The player's way through the leagues.
class LeaguesManager : public SingletonMB<LeaguesManager> {
 public:
  void OpenLeagueTab() { NotBuilt("the leagues"); }
  void CloseLeagueTab() {}
};

}  // namespace game
