#pragma once
#include "game/common/Game.h"

namespace game {

// The player's picture on the home screen, which opens the profile. While profiles are switched off, it is invisible
// and keeps its place. Its object needs a Group.
class PlayerProfileButton : public Component {
 public:
  Ref<Button> button;

  void RefreshVisibility();  // called each time the tuning has been loaded

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

  Ref<Group> group_;
};

}  // namespace game
