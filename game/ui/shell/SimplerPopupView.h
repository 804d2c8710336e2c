#pragma once
#include "game/kits/TweenAnimation.h"
#include "game/ui/popups/PopupView.h"

namespace game {
class SettingsSimpler;

// The view of the settings. The game stands still while they are open; what decorates them moves all the same.
class SimplerPopupView : public PopupView {
 public:
  Ref<SettingsSimpler> settings;  // without them it opens at once, and nothing stands still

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
