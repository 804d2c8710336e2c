#include "game/ui/hud/ResourceCounter.h"

#include <utility>

#include "engine/ui/Label.h"
#include "game/save/CurrencyManager.h"
#include "game/texts/AbbrevationUtility.h"

namespace game {

int ResourceCoin::Balance() const { return CurrencyManager::GetCurrency(); }
Event<int>& ResourceCoin::Changed() const { return CurrencyManager::CurrencyChanged; }
int ResourceGem::Balance() const { return CurrencyManager::GetGem(); }
Event<int>& ResourceGem::Changed() const { return CurrencyManager::GemChanged; }

void ResourceCounter::OnEnabled() {
  Changed().Add(this, &ResourceCounter::CountTo);
  Write(_currentValue = Balance());
}
void ResourceCounter::OnDisabled() {
  Changed().Remove(this, &ResourceCounter::CountTo);
  _changeTween.Stop();
}

void ResourceCounter::CountTo(int amount) {
  const int start = std::exchange(_currentValue, amount);
  _changeTween.Stop();
  const Tween count = Change(start, amount, 0.5f, [this](double value) { Write(static_cast<int>(value)); });
  _changeTween = count.InRealTime().Play(this);
  Write(amount);
}
void ResourceCounter::Write(int amount) {
  _text->SetText(AbbrevationUtility::AbbreviateNumber(amount, true, minDigits));
}

}  // namespace game
