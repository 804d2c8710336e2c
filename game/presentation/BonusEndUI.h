#pragma once
#include <functional>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Offers to go on down the multiplier platforms, and shows the golden multiplier.
class BonusEndUI : public SingletonMB<BonusEndUI> {
 public:
  void Show(std::function<void()> onContinue, std::function<void()> onNoThanks);  // calls one of the two, once
  void ShowGoldAnim(int value);
  void SuspendForLevelTransition();
  void ResetForNewLevel();
};

}  // namespace game
