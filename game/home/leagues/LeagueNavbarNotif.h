#pragma once
#include "game/common/Game.h"

namespace game {

// The badge on the leagues' tab, for players in the lowest four leagues. Disappears when the player presses the tab.
class LeagueNavbarNotif : public Component {
 public:
  Ref<Button> leagueButton;
  // True: the badge returns at each program start. False: it returns when the player has reached a higher league.
  bool comesBack = true;

  void Visited();  // called when `leagueButton` is pressed

 private:
  void OnStart() override;
  void Refresh();
  bool wasVisited_ = false;
};

}  // namespace game
