#pragma once
#include "game/parts/popups/PopupView.h"

namespace engine {
class Toggle;
}

namespace game {

// Shows the player's privacy choices, and applies changes immediately. Pauses the game while open.
class PrivacyPopupView : public PopupView {
 public:
  Ref<Toggle> ads, analytics;
  Ref<Button> policy, close;

 private:
  void OnInitialize() override;
  void OnPrepare(const std::any&) override;
  void OnRelease(PopupCompletion) override;
  void OnDestroyed() override;
};

}  // namespace game
