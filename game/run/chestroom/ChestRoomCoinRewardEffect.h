#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {
class CurrencyFlyFx;

// The coin counter of the chest room. It grows as the coins of a chest land in it.
class ChestRoomCoinRewardEffect : public SingletonMB<ChestRoomCoinRewardEffect> {
 public:
  Ref<Label> coinTxt;
  Ref<Rect> coinFlyTarget;     // null: uses the text
  Ref<CurrencyFlyFx> coinFly;  // null: the counter runs without flying coins

  void Credit(int amount);                       // pays at once; call Show then, so that the counter shows it
  void Show(int amount, Ref<Component> origin);  // flies the coins
  void SetCoinText(int value);                   // shows `value` until the next coins land
  void FinishFlight();  // called by Show when its coins have landed; after the last ones, shows the balance

 private:
  void OnEnabled() override;
  void CountUp();

  int displayedCoins_ = 0;
  int pendingFlights_ = 0;
  Playback counting_;
};

}  // namespace game
