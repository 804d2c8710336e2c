#pragma once
#include "game/Game.h"

namespace game {

// Shows the tabs below it that the configuration wants, and takes the others away.
class NavBarButtonsManager : public Component {
 private:
  void OnStart() override;
};

// For buttons and animations: shows or hides the whole bar.
class TurnOnNavBarButtons : public Component {
 public:
  void TurnOnNavBar(bool on);
};

}  // namespace game
