#pragma once
#include "game/Game.h"

namespace game {

// The badge on the leagues' tab. Hides its object once the player has pressed the tab, and in the high leagues.
class LeagueNavbarNotif : public Component {
 public:
  Ref<Button> leagueButton;
  bool comesBack = true;  // true: the badge returns at each program start; false: only in a higher league

  void Visited();  // called when `leagueButton` is pressed

 private:
  void OnStart() override;
  void Refresh();
  bool wasVisited_ = false;
};

}  // namespace game
