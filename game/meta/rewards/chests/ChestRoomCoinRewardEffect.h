#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {
class CurrencyFlyFx;

// The purse of the chest room, which grows as the coins of a chest land in it.
class ChestRoomCoinRewardEffect : public SingletonMB<ChestRoomCoinRewardEffect> {
 public:
  Ref<Label> coinTxt;
  Ref<Rect> coinFlyTarget;     // none: the text
  Ref<CurrencyFlyFx> coinFly;  // none: the purse counts up by itself

  void Credit(int amount);                       // at once; the purse does not show it yet
  void Show(int amount, Ref<Component> origin);  // lets them fly
  void SetCoinText(int value);                   // until the next ones land
  void FinishFlight();                           // of one Credit; the last one shows what the player has

 private:
  void OnEnabled() override;
  void CountUp();

  int displayedCoins_ = 0;
  int pendingFlights_ = 0;
  Playback counting_;
};

}  // namespace game
