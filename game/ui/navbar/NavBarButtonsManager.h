#pragma once
#include "game/Game.h"

namespace game {

// Shows or hides the tabs below this object as the configuration says. Tabs that it does not mention stay as they are.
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
