#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupView.h"

namespace game {

// Explains the season's hunt; the steps appear one after another. A tap shows the remaining steps at once. When all
// steps are visible, a tap closes the popup.
class SeasonalWordHuntTutorialView : public PopupView {
 public:
  static constexpr const char* PopupId = GamePopupRequests::SeasonalWordHuntTutorial;

  // Each part may be null.
  struct Step {
    Ref<Transform> image;
    Ref<Group> text;
    Ref<Group> arrow = nullptr;  // to the next step
  };
  Ref<Button> closeButton;  // covers the whole screen
  Ref<Group> title, continuePrompt;
  std::vector<Step> steps;
  float startDelay = 0.1f, overlap = 0.1f;
  float titleDuration = 0.3f, imageDuration = 0.35f, textDuration = 0.25f, arrowDuration = 0.25f;
  float promptDuration = 0.3f, pulseDuration = 0.8f;
  Ease popEase = Ease::OutBack, fadeEase = Ease::OutQuad;
  float titleStartScale = 0.8f, textStartScale = 0.85f, arrowStartScale = 0.6f;
  float pulseMinAlpha = 0.45f;

  void OnInitialize() override;
  void OnPrepare(const std::any&) override;
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override;
  void OnRelease(PopupCompletion) override;  // makes all parts visible
  void OnTapped();

 private:
  void StopAll();
  float Pop(Sequence& all, const Ref<Group>& part, float time, float duration) const;  // returns its end time
  Playback reveal_, pulse_;
};

}  // namespace game
