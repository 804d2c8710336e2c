#pragma once
#include "game/common/Game.h"

namespace game {

// Shows a badge while the player has a new ball and has not chosen it yet.
class SkinsNotification : public Component {
 public:
  Ref<GameObject> root;  // the badge
  Routine CheckUnlockedNewSkin();

 private:
  void OnCreated() override;
  void OnEnabled() override { StartRoutine(CheckUnlockedNewSkin()); }
};

}  // namespace game
