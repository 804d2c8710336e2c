#pragma once
#include "game/Game.h"

namespace game {

// The choice of boosters over the tower. Its bubbles have a life of their own.
class BoosterMobView : public Component {
 public:
  Ref<Picture> backgroundGradient;                   // over the tower; takes the touches when the player has to answer
  float shadeToAnswer = 0.75f, shadeToSkip = 0.25f;  // how dark it is then, and when he may play on
  Ref<Button> noThanksButton, closeButton;  // when he has to answer, and when he may play on; can be the same one

  void Show(bool skippable);

 private:
  void OnCreated() override;
};

}  // namespace game
