#pragma once
#include "game/Game.h"

namespace game {

// The choice of boosters over the tower. Its bubbles have a life of their own.
class BoosterMobView : public Component {
 public:
  Ref<GameObject> shade;  // when the player has to answer
  Ref<Button> noThanksButton;
  bool keepsNoThanks = false;  // also when the player may just play on

  void Show(bool skippable);

 private:
  void OnCreated() override;
};

}  // namespace game
