#pragma once
#include "game/Game.h"

namespace game {

// Shows those tabs below this object that the configuration switches on, and hides the others.
class NavBarButtonsManager : public Component {
 private:
  void OnStart() override;
};

// For buttons and animations: shows or hides the whole bar.
class TurnOnNavBarButtons : public Component {
 public:
  // ---- for callers outside this game ----
  void TurnOnNavBar(bool on);
};

}  // namespace game
