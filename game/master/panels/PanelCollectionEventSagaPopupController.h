#pragma once
#include <functional>

#include "base/Event.h"
#include "game/master/ui/GSUIPanel.h"

namespace game {
class EventCollectionBar;

// "PanelCollectionEventSagaPopup": presents the symbol event, and what is missing to its next prize.
class PanelCollectionEventSagaPopupController : public GSUIPanelController {
 public:
  Ref<Label> _title, _description;
  Ref<EventCollectionBar> _bar;
  Ref<Button> _playButton, _closeButton;
  std::vector<Ref<Picture>> _icons;      // few, some and many symbols
  std::vector<Ref<Label>> _iconAmounts;  // on a disk

  void Init(const std::vector<std::string>&) override;
  void AddOnCloseOneTimeCallback(std::function<void()> callback);

 private:
  void OnCreated() override;
  void OnClose();
  std::vector<std::function<void()>> _oneTimeOnClose;
};

}  // namespace game
