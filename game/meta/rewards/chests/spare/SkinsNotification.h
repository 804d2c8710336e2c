#pragma once
#include "game/Game.h"

namespace game {

// A badge that is there while the player has a ball that he has not looked at.
class SkinsNotification : public Component {
 public:
  Ref<GameObject> root;  // the badge
  Routine CheckUnlockedNewSkin();

 private:
  void OnCreated() override;
  void OnEnabled() override { StartRoutine(CheckUnlockedNewSkin()); }
};

}  // namespace game
