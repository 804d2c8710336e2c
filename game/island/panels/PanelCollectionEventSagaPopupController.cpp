#include "game/island/panels/PanelCollectionEventSagaPopupController.h"

#include <algorithm>
#include <utility>

#include "base/Text.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {

std::string PanelCollectionEventSagaPopupController::Description(const std::string& symbol) const {
  const SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  const int step = std::max(event.currentRewardIndex, 0);
  const int missing = event.GetCurrentSymbolEvent().GetSymbolEventReward(step).effort - event.currentRewardCollected;
  return LocalizationManager::GetString("EVENT_COLLECT_MORE", Format("{}", std::max(missing, 0)), symbol);
}

void PanelCollectionEventSagaPopupController::AddOnCloseOneTimeCallback(std::function<void()> callback) {
  oneTimeOnClose_.Add(std::move(callback));
}

void PanelCollectionEventSagaPopupController::OnClose() {
  Send("UI", "CLOSE", "PanelCollectionEventSagaPopup");
  std::exchange(oneTimeOnClose_, {}).Raise();
}

}  // namespace game
