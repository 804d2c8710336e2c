#pragma once
#include "game/Game.h"

namespace game {

// The choice of boosters over the tower. Its buttons animate themselves.
class BoosterMobView : public Component {
 public:
  Ref<Picture> backgroundGradient;  // over the tower; blocks touches when the player has to answer
  // opacity when the player has to answer, and when the player may play on
  float shadeToAnswer = 0.75f, shadeToSkip = 0.25f;
  Ref<Button> noThanksButton, closeButton;  // for the same two cases; may be the same button

  void Show(bool skippable);

 private:
  void OnCreated() override;
};

}  // namespace game
