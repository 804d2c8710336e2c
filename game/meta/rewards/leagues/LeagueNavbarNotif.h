#pragma once
#include "game/Game.h"

namespace game {

// The badge on the leagues' tab. Hides its object when the player has opened the page in the current league, or has
// reached a high league.
class LeagueNavbarNotif : public Component {
 public:
  Ref<Button> leagueButton;
  bool comesBack = true;  // true: the badge returns at each program start; false: only for a new league

  void Visited();  // call when the player has opened the page

 private:
  void OnStart() override;
  void Refresh();
  bool wasVisited_ = false;
};

}  // namespace game
