#pragma once
#include "game/kits/TweenAnimation.h"
#include "game/ui/popups/PopupView.h"

namespace game {

// Asks for the player's opinion. The way out of it comes a little later than the way in. What decorates it moves while
// it is open.
class SurveyPopupView : public PopupView {
 public:
  // Placed by the author; each may be missing.
  Ref<Rect> panel;
  Ref<Button> okButton, maybeLaterButton;
  Ref<Group> maybeLaterGroup;

  void OnInitialize() override;
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override;
  void OnRelease(PopupCompletion) override;
  void OnBackKey() override;  // as "maybe later", once that is there

 private:
  void OnClickOk();
  void OnClickMaybeLater();
  bool IsOpen() const;
  void SetLaterThere(bool there);

  TweenAnimations decorations_;
};

}  // namespace game
