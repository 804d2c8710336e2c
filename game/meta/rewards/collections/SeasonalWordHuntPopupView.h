#pragma once
#include <functional>
#include <string>

#include "engine/tween/Tween.h"
#include "game/ui/popups/PopupView.h"

namespace game {
class SkinData;

// The season's hunt: its word, how many there are, the time that is left and the grand prize.
class SeasonalWordHuntPopupView : public PopupView {
 public:
  Ref<Button> closeButton, skipButton, infoButton;
  Ref<Label> titleText, instructionsText, countdownText, counterText, rewardCoinsText;
  Ref<Label> wordText;  // none where the word is shown otherwise
  Ref<GameObject> completedLabel, rewardSkin;
  std::function<void(const SkinData& skin)> showSkin;              // puts its picture into rewardSkin
  std::string collectedColor = "4CC23A", missingColor = "FFFFFF";  // of letters

  void OnInitialize() override;
  void OnPrepare(const std::any&) override;
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override;
  void OnRelease(PopupCompletion) override { ticking_.Stop(); }

  static std::string Title();  // of the present season
  std::string ColorWord(const std::string& word, int collected) const;

 private:
  void Refresh();
  void ShowPrize(bool completed);
  void OnSkipClicked();
  Routine Tick();

  RoutineHandle ticking_;
};

}  // namespace game
