#include "game/master/panels/PanelCollectionEventSagaPopupController.h"

#include <algorithm>
#include <utility>

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/master/bus/GSEvents.h"
#include "game/master/data/Economy.h"
#include "game/master/data/SymbolCollectionEvent.h"
#include "game/master/panels/EventCollectionBar.h"
#include "game/ui/LocalizationManager.h"

namespace game {

void PanelCollectionEventSagaPopupController::OnCreated() {
  _playButton->Clicked.Add(this, &PanelCollectionEventSagaPopupController::OnClose);
  _closeButton->Clicked.Add(this, &PanelCollectionEventSagaPopupController::OnClose);
}

void PanelCollectionEventSagaPopupController::Init(const std::vector<std::string>&) {
  const SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  const SymbolCollectionData& theme = event.GetCurrentSymbolEvent();
  const int effort = theme.GetSymbolEventReward(std::max(event.currentRewardIndex, 0)).effort;
  const std::string missing = Format("{}", std::max(effort - event.currentRewardCollected, 0));
  const std::string name = "EVENT_" + LocalizationManager::Capitals(theme.iconAsString);
  _title->SetText(LocalizationManager::GetStringOr(name, theme.eventName));
  _description->SetText(
      LocalizationManager::GetString("EVENT_COLLECT_MORE", missing, "<sprite name=" + theme.iconAsString + ">"));
  _bar->Init();

  std::vector<int> amounts;
  for (const PayTableItem& item : Economy::Current().symbolPayTable) amounts.push_back(item.amount);
  std::ranges::sort(amounts);
  const char* more[] = {"", "2", "3"};
  for (std::size_t i = 0; i < _icons.size(); ++i) {
    _icons[i]->SetSprite("icons/" + theme.iconAsString + more[i]);
    _iconAmounts[i]->SetText(i < amounts.size() ? Format("{}", amounts[i]) : "");
  }
}

void PanelCollectionEventSagaPopupController::AddOnCloseOneTimeCallback(std::function<void()> callback) {
  _oneTimeOnClose.push_back(std::move(callback));
}

void PanelCollectionEventSagaPopupController::OnClose() {
  GSEvents::Tower().TriggerEvent("UI", "CLOSE", "PanelCollectionEventSagaPopup");
  for (const auto& callback : std::exchange(_oneTimeOnClose, {})) callback();
}

}  // namespace game
