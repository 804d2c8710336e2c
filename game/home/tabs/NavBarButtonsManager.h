#pragma once
#include "game/common/Game.h"

namespace game {

// At the start of the scene, shows or hides the tabs League, Skins and Center below this object. Center changes between
// the map and the level; this game's bar has the tab Map instead. The configuration and the player's level decide.
// Other tabs stay as they are.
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
