#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/ui/popups/GamePopupRequests.h"
#include "game/ui/popups/PopupView.h"

namespace game {
class SeasonalSkinPreview;

// The season's hunt: its word, how many there are, the time that is left and the grand prize.
class SeasonalWordHuntPopupView : public PopupView {
 public:
  static constexpr const char* PopupId = GamePopupRequests::SeasonalWordHunt;

  Ref<Button> closeButton, skipButton, infoButton;
  Ref<Label> titleText, instructionsText, countdownText, counterText, rewardCoinsText;
  Ref<Label> wordText;  // none where the word is shown otherwise
  Ref<GameObject> completedLabel, rewardSkin;
  Ref<SeasonalSkinPreview> rewardSkinPreview;  // on rewardSkin
  Ref<Picture> artImage;                       // of the season
  std::string rewardCoinsFormat = "{0}", counterFormat = "{0}/{1}";
  Color collectedColor = Color::Hex("4CC23A"), missingColor = Color::White;  // of letters

  void OnInitialize() override;
  void OnPrepare(const std::any&) override;
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override;
  void OnRelease(PopupCompletion) override;

  void Refresh();              // shows how far the hunt is by now
  static std::string Title();  // of the present season
  std::string ColorWord(const std::string& word, int collected) const;
  void OnSkipClicked();  // shows a video for the next word
  static void OnSkipResult(const std::shared_ptr<PopupHandle>& request, bool advanced);

 private:
  void ShowPrize(bool completed);
  Routine Tick();

  RoutineHandle ticking_;
};

}  // namespace game
