#pragma once
#include "game/common/helpers/TweenAnimation.h"
#include "game/parts/popups/PopupView.h"

namespace game {
class SettingsSimpler;

// The view of the settings popup. Pauses the game while open; its decorations still move.
class SimplerPopupView : public PopupView {
 public:
  Ref<SettingsSimpler> settings;  // null: opens immediately, and does not pause the game

  void OnInitialize() override;
  void OnPrepare(const std::any&) override;
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override;
  void OnRelease(PopupCompletion) override;

 private:
  void OnDestroyed() override;
  void Pause(bool isOpen);

  TweenAnimations decorations_;
  bool pauses_ = false;
};

}  // namespace game
