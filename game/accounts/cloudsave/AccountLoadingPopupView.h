#pragma once
#include "engine/tween/Tween.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupView.h"

namespace game {

// Shown while the player waits for a change of the account. The player cannot close it.
class AccountLoadingPopupView : public PopupView {
 public:
  static constexpr const char* PopupId = GamePopupRequests::AccountLoading;

  Ref<Label> title, message;  // each may be null
  Ref<Rect> ribbon;           // its width follows the title; may be null
  // Background and moving part of the progress bar. AccountLoadingPopupData::ShowProgress shows or hides their
  // common parent object.
  Ref<Rect> track, fill;
  float sweepDuration = 1.1f;
  // Only if the popup is opened without data: it closes when the account's progress has arrived, or after this time.
  float timeoutSeconds = 30;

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
