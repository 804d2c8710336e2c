/*
 * Writes the number of collected reward coins into a label whenever the component is enabled.
 */
#include "spare/island/RewardDiskCoinText.h"

#include "engine/ui/Label.h"
#include "game/run/ball/mc.h"

namespace game {

void RewardDiskCoinText::OnEnabled() {
  const Ref<mc> ball = mc::Instance();
  if (ball && text) text->SetText(std::to_string(ball->RewardCoinsCollected));
}

}  // namespace game
