#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// Shows the number of the player's coins over the map. If the tuning switches coins off, the first child is hidden: put
// all visible parts into it.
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
