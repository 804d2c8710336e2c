#pragma once
#include "game/common/helpers/TweenAnimation.h"
#include "game/parts/popups/PopupView.h"

namespace game {

// Asks for the player's opinion. The button "maybe later" appears after the other one. Decorations move while the popup
// is open.
class SurveyPopupView : public PopupView {
 public:
  // Placed in the scene; each may be null.
  Ref<Rect> panel;
  Ref<Button> okButton, maybeLaterButton;
  Ref<Group> maybeLaterGroup;

  void OnInitialize() override;
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override;
  void OnRelease(PopupCompletion) override;
  void OnBackKey() override;  // like "maybe later", once that button is shown

 private:
  void OnClickOk();
  void OnClickMaybeLater();
  bool IsOpen() const;
  void SetLaterThere(bool there);

  TweenAnimations decorations_;
};

}  // namespace game
