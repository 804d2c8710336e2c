#pragma once
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// The player's coins over the map. The first child holds all visible parts.
class SagaMapCurrency : public SingletonMB<SagaMapCurrency> {
 public:
  Ref<Label> currencyText;

  void UpdateCurrencyText();
  void UpdateCurrencyText(int amount);

 private:
  void OnCreated() override;
  void OnStart() override;
};

}  // namespace game
