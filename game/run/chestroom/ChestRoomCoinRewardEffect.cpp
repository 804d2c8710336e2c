#include "game/run/chestroom/ChestRoomCoinRewardEffect.h"

#include <memory>

#include "engine/ui/Label.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/parts/widgets/CurrencyFlyFx.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/mc.h"
#include "game/save/CurrencyManager.h"

namespace game {

// Returns the balance without the coins that the win panel adds after the room. Otherwise those coins would be shown
// twice.
static int Balance() {
  const Ref<mc> ball = mc::Instance();
  return CurrencyManager::GetCurrency() - (ball ? ball->PlayerRunFlowSystem().CoinsToShow() : 0);
}

void ChestRoomCoinRewardEffect::OnEnabled() {
  pendingFlights_ = 0;
  SetCoinText(Balance());
}

void ChestRoomCoinRewardEffect::SetCoinText(int value) {
  displayedCoins_ = value;
  coinTxt->SetText(AbbrevationUtility::AbbreviateCoins(value));
}

void ChestRoomCoinRewardEffect::Credit(int amount) {
  if (pendingFlights_++ == 0) SetCoinText(Balance());
  CurrencyManager::AddCurrency(amount);
}

void ChestRoomCoinRewardEffect::Show(int amount, Ref<Component> origin) {
  const Ref<Rect> target = coinFlyTarget ? coinFlyTarget : Ref<Rect>(coinTxt->Area());
  if (!coinFly || !origin) return CountUp();
  const auto shown = std::make_shared<int>(0);
  const auto land = [self = Ref<ChestRoomCoinRewardEffect>(*this), amount, shown](int landed, int count) {
    if (!self || count <= 0) return;
    const int share = amount * landed / count;
    self->SetCoinText(self->displayedCoins_ + share - *shown);
    *shown = share;
  };
  const auto end = [self = Ref<ChestRoomCoinRewardEffect>(*this)] {
    if (self) self->FinishFlight();
  };
  coinFly->Play(origin, target, amount, {.onParticleHit = land, .onComplete = end});
}

void ChestRoomCoinRewardEffect::CountUp() {
  constexpr float wait = 0.3f, way = 0.8f;
  if (counting_.IsPlaying()) --pendingFlights_;  // the new animation continues from the shown number
  counting_.Stop();
  const auto show = [this](double coins) { SetCoinText(static_cast<int>(coins)); };
  Sequence count;
  count.At(wait, Change(displayedCoins_, Balance(), way, show));
  count.Call([this] { FinishFlight(); });
  counting_ = count.InRealTime().Play(this);
}

void ChestRoomCoinRewardEffect::FinishFlight() {
  if (--pendingFlights_ > 0) return;
  pendingFlights_ = 0;
  SetCoinText(Balance());
}

}  // namespace game
