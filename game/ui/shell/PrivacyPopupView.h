#pragma once
#include "game/ui/popups/PopupView.h"

namespace engine {
class Toggle;
}

namespace game {

// Shows what the player allows, and takes his changes at once. The game stands still meanwhile.
class PrivacyPopupView : public PopupView {
 public:
  Ref<Toggle> ads, analytics;
  Ref<Button> close;

 private:
  void OnInitialize() override;
  void OnPrepare(const std::any&) override;
  void OnRelease(PopupCompletion) override;
  void OnDestroyed() override;
};

}  // namespace game
