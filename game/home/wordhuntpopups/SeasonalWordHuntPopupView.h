#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupView.h"

namespace game {
class SeasonalSkinPreview;

// The popup of the season's hunt: the word, the progress, the remaining time and the grand prize.
class SeasonalWordHuntPopupView : public PopupView {
 public:
  static constexpr const char* PopupId = GamePopupRequests::SeasonalWordHunt;

  Ref<Button> closeButton, skipButton, infoButton;
  Ref<Label> titleText, instructionsText, countdownText, counterText, rewardCoinsText;
  Ref<Label> wordText;  // null if the scene shows the word differently
  Ref<GameObject> completedLabel, rewardSkin;
  Ref<SeasonalSkinPreview> rewardSkinPreview;  // on `rewardSkin`
  Ref<Picture> artImage;                       // of the season
  std::string rewardCoinsFormat = "{0}", counterFormat = "{0}/{1}";
  Color collectedColor = Color::Hex("4CC23A"), missingColor = Color::White;  // of letters

  void OnInitialize() override;
  void OnPrepare(const std::any&) override;
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override;
  void OnRelease(PopupCompletion) override;

  void Refresh();              // shows the current progress
  static std::string Title();  // of the current season
  std::string ColorWord(const std::string& word, int collected) const;
  void OnSkipClicked();  // shows a video to skip the word
  static void OnSkipResult(const std::shared_ptr<PopupHandle>& request, bool advanced);

 private:
  void ShowPrize(bool completed);
  Routine Tick();

  RoutineHandle ticking_;
};

}  // namespace game
