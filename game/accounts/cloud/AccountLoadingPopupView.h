#pragma once
#include "engine/tween/Tween.h"
#include "game/ui/popups/GamePopupRequests.h"
#include "game/ui/popups/PopupView.h"

namespace game {

// Lets the player wait while something happens to his account. He cannot close it.
class AccountLoadingPopupView : public PopupView {
 public:
  static constexpr const char* PopupId = GamePopupRequests::AccountLoading;

  Ref<Label> title, message;  // each may be missing
  Ref<Rect> ribbon;           // as wide as the title; may be missing, too
  Ref<Rect> track, fill;      // the bar is what the track lies in
  float sweepDuration = 1.1f;
  float timeoutSeconds = 30;  // for the account's progress

  void OnInitialize() override;
  void OnPrepare(const std::any& data) override;
  void OnRelease(PopupCompletion completion) override;
  void OnBackKey() override {}

 private:
  void SetTitle(const std::string& text);
  void Sweep();
  void WaitForProgress();
  void OnRestored();

  std::string defaultTitle_, defaultMessage_;
};

}  // namespace game
