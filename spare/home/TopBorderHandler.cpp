/*
 * Starts an endless pulse of a button to a scale of 1.2 and back, and switches on its effect.
 */
#include "spare/home/TopBorderHandler.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"

namespace game {

void TopBorderHandler::OnCreated() {
  const Tween pulse = MainMenuButton->ScaleTo(1.2f, 0.75f).Ease(Ease::InOutQuad);
  pulse.BackAndForth(Tween::Forever).Play(this);
  MainMenuFX->SetActive(true);
}

}  // namespace game
