#include "game/meta/rewards/chests/ChestRoomCoinRewardEffect.h"

#include <memory>

#include "engine/ui/Label.h"
#include "game/save/CurrencyManager.h"
#include "game/texts/AbbrevationUtility.h"
#include "game/ui/hud/CurrencyFlyFx.h"

namespace game {

void ChestRoomCoinRewardEffect::OnEnabled() {
  m_PendingFlights = 0;
  SetCoinText(CurrencyManager::GetCurrency());
}

void ChestRoomCoinRewardEffect::SetCoinText(int value) {
  m_DisplayedCoins = value;
  m_CoinTxt->SetText(AbbrevationUtility::AbbreviateCoins(value));
}

void ChestRoomCoinRewardEffect::Credit(int amount) {
  ++m_PendingFlights;
  CurrencyManager::AddCurrency(amount);
}

void ChestRoomCoinRewardEffect::Show(int amount, Ref<Component> origin) {
  const auto shown = std::make_shared<int>(0);
  const auto land = [self = Ref<ChestRoomCoinRewardEffect>(*this), amount, shown](int landed, int count) {
    if (!self || count <= 0) return;
    const int share = amount * landed / count;
    self->SetCoinText(self->m_DisplayedCoins + share - *shown);
    *shown = share;
  };
  const auto end = [self = Ref<ChestRoomCoinRewardEffect>(*this)] {
    if (self) self->FinishFlight();
  };
  m_CoinFly->Play(origin, m_CoinFlyTarget, amount, {.onParticleHit = land, .onComplete = end});
}

void ChestRoomCoinRewardEffect::FinishFlight() {
  if (--m_PendingFlights > 0) return;
  m_PendingFlights = 0;
  SetCoinText(CurrencyManager::GetCurrency());
}

}  // namespace game
