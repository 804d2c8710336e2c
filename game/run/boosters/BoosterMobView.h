#pragma once
#include "game/common/Game.h"

namespace game {

// Lies over the tower while the player chooses a booster.
class BoosterMobView : public Component {
 public:
  Ref<Picture> backgroundGradient;  // covers the tower; blocks touches if the player must answer
  // Opacity of the gradient if the player must answer, and if the player may just play on.
  float shadeToAnswer = 0.75f, shadeToSkip = 0.25f;
  Ref<Button> noThanksButton, closeButton;  // noThanksButton is shown if the player must answer, otherwise closeButton

  void Show(bool skippable);

 private:
  void OnCreated() override;
};

}  // namespace game
