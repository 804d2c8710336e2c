#pragma once
#include <functional>

#include "base/Event.h"
#include "game/island/panels/CollectionEventPopup.h"

namespace game {

// "PanelCollectionEventSagaPopup": introduces the symbol event (SymbolCollectionEvent), and shows how many symbols are
// missing for the next prize.
class PanelCollectionEventSagaPopupController : public CollectionEventPopup {
 public:
  void AddOnCloseOneTimeCallback(std::function<void()> callback);
  void OnPlay() override { OnClose(); }
  void OnClose() override;

 private:
  std::string Description(const std::string& symbol) const override;
  Event<> oneTimeOnClose_;
};

}  // namespace game
