#pragma once
#include "game/Game.h"

namespace game {

// On the badge of the bar's tab for leagues: draws the eye there until the player has looked at them from his league,
// or is far up.
class LeagueNavbarNotif : public Component {
 public:
  Ref<Button> leagueButton;
  bool comesBack = true;  // at each start; else only with a new league

  void Visited();  // he has looked at them

 private:
  void OnStart() override;
  void Refresh();
  bool wasVisited_ = false;
};

}  // namespace game
