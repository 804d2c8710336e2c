#include "game/home/sagamap/SagaMapCurrency.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"
#include "game/common/config/Config.h"
#include "game/common/config/SkinConfigs.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/run/flow/SceneLoader.h"
#include "game/save/CurrencyManager.h"

namespace game {

void SagaMapCurrency::OnCreated() {
  const std::vector<Transform*>& parts = Place().Children();
  if (!parts.empty()) parts.front()->Object().SetActive(Config<CurrencyConfig>().CoinsEnabled);
}

void SagaMapCurrency::OnStart() {
  UpdateCurrencyText();
  const auto flow = SceneLoader::Instance();
  if (flow) flow->sagaMapShowed.Add(this, [this] { UpdateCurrencyText(); });
  CurrencyManager::CurrencyChanged.Add(this, [this](int balance) { UpdateCurrencyText(balance); });
}

void SagaMapCurrency::UpdateCurrencyText() {
  if (Config<CurrencyConfig>().CoinsEnabled) UpdateCurrencyText(CurrencyManager::GetCurrency());
}
void SagaMapCurrency::UpdateCurrencyText(int amount) {
  if (currencyText) currencyText->SetText(AbbrevationUtility::AbbreviateCoins(amount));
}

}  // namespace game
