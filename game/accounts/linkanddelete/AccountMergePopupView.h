#pragma once
#include "game/parts/popups/PopupView.h"

namespace server {
enum class AccountConflictChoice;
}

namespace game {

// Shows the progress of two accounts, and lets the player choose one or neither. Opened by AccountMergePrompt.
class AccountMergePopupView : public PopupView {
 public:
  Ref<Label> currentLevelText, incomingLevelText, incomingLastPlayedText;
  Ref<Button> keepCurrentButton, useIncomingButton, closeButton, backgroundButton;
  std::vector<Ref<Rect>> popTargets;       // spring up one after another
  Ref<Picture> currentGlow, incomingGlow;  // behind the account with more progress; may be null

 private:
  void OnInitialize() override;
  void OnPrepare(const std::any& data) override;
  void OnRelease(PopupCompletion completion) override;
  void Choose(server::AccountConflictChoice choice, const std::string& loss);

  std::string currentLoss_, incomingLoss_;  // the player must confirm to lose this; may be empty
};

}  // namespace game
