#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/ui/popups/PopupView.h"

namespace game {

// How the season's hunt works, told step by step. A tap shows all of it, the next one closes it.
class SeasonalWordHuntTutorialView : public PopupView {
 public:
  struct Step {
    Ref<Transform> image;
    Ref<Group> text;
  };
  Ref<Button> closeButton;  // the whole screen
  Ref<Group> title, continuePrompt;
  std::vector<Step> steps;
  float startDelay = 0.1f, overlap = 0.1f;
  float titleDuration = 0.3f, imageDuration = 0.35f, textDuration = 0.25f, promptDuration = 0.3f, pulseDuration = 0.8f;

  void OnInitialize() override;
  void OnPrepare(const std::any&) override;
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override;
  void OnRelease(PopupCompletion) override;

 private:
  void OnTapped();
  Playback reveal_, pulse_;
};

}  // namespace game
