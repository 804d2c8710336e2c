#include "game/parts/widgets/ResourceCounter.h"

#include <utility>

#include "engine/ui/Label.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/save/CurrencyManager.h"

namespace game {

int ResourceCoin::Balance() const { return CurrencyManager::GetCurrency(); }
Event<int>& ResourceCoin::Changed() const { return CurrencyManager::CurrencyChanged; }
int ResourceGem::Balance() const { return CurrencyManager::GetGem(); }
Event<int>& ResourceGem::Changed() const { return CurrencyManager::GemChanged; }

void ResourceCounter::OnEnabled() {
  Changed().Add(this, &ResourceCounter::CountTo);
  Write(currentValue_ = Balance());
}
void ResourceCounter::OnDisabled() {
  Changed().Remove(this, &ResourceCounter::CountTo);
  changeTween_.Stop();
}

void ResourceCounter::CountTo(int amount) {
  const int start = std::exchange(currentValue_, amount);
  changeTween_.Stop();
  const Tween count = Change(start, amount, 0.5f, [this](double value) { Write(static_cast<int>(value)); });
  changeTween_ = count.InRealTime().Play(this);
  Write(amount);
}
void ResourceCounter::Write(int amount) {
  text->SetText(AbbrevationUtility::AbbreviateNumber(amount, true, minDigits));
}

}  // namespace game
