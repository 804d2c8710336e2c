#pragma once
#include "game/Game.h"

namespace game {

// The player's face on the home screen, which opens his profile. While profiles are switched off it keeps its place,
// but is not there for the player: its object has a Group.
class PlayerProfileButton : public Component {
 public:
  Ref<Button> button;

  void RefreshVisibility();  // by itself whenever settings have been loaded

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

  Ref<Group> group_;
};

}  // namespace game
