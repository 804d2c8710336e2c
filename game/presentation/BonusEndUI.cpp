#include "game/presentation/BonusEndUI.h"

#include "base/Log.h"

namespace game {

void BonusEndUI::Show(std::function<void()>, std::function<void()> onNoThanks) {
  NotBuilt("the offer to go on");
  onNoThanks();
}
void BonusEndUI::ShowGoldAnim(int) {}
void BonusEndUI::SuspendForLevelTransition() {}
void BonusEndUI::ResetForNewLevel() {}

}  // namespace game
