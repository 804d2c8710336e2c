#pragma once
#include "game/ui/popups/PopupView.h"

namespace game {
class SettingsSimpler;

// The view of the settings. The game stands still while they are open.
class SimplerPopupView : public PopupView {
 public:
  Ref<SettingsSimpler> settings;

  void OnInitialize() override;
  void OnPrepare(const std::any&) override;
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override;
  void OnRelease(PopupCompletion) override;
};

}  // namespace game
