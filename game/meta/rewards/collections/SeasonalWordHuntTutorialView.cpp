/*
 * Reveals the tutorial as one timed sequence: the title, each step's image and text, then a prompt
 * that pulses until release. OnPrepare must hide all parts before OnOpen fades them in.
 */
#include "game/meta/rewards/collections/SeasonalWordHuntTutorialView.h"

#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"

namespace game {

void SeasonalWordHuntTutorialView::OnInitialize() {
  closeButton->Clicked.Add(this, &SeasonalWordHuntTutorialView::OnTapped);
}

void SeasonalWordHuntTutorialView::OnPrepare(const std::any&) {
  // Stops what is left of an earlier showing first, or it would overwrite the values set below.
  OnRelease({});
  title->SetAlpha(0);
  continuePrompt->SetAlpha(0);
  for (const Step& step : steps) {
    step.image->SetScale(0);
    step.text->SetAlpha(0);
  }
}

void SeasonalWordHuntTutorialView::OnOpen(const std::shared_ptr<PopupHandle>& request) {
  Sequence all;
  float time = startDelay;
  all.At(time, title->FadeTo(1, titleDuration));
  // With the default times the title starts at 0.1, the first image at 0.3, its text at 0.55 and
  // the next image at 0.8.
  time += titleDuration - overlap;
  for (const Step& step : steps) {
    all.At(time, step.image->ScaleTo(1, imageDuration).Ease(Ease::OutBack));
    time += imageDuration - overlap;
    all.At(time, step.text->FadeTo(1, textDuration));
    time += textDuration;
  }
  all.At(time, continuePrompt->FadeTo(1, promptDuration));
  // The pulse waits for the end of the reveal, as both change the prompt's alpha.
  all.Call([this] {
    constexpr float faintest = 0.45f;
    pulse_ = continuePrompt->FadeTo(faintest, pulseDuration)
                 .Ease(Ease::InOutSine)
                 .BackAndForth(Tween::Forever)
                 .InRealTime()
                 .Play(this);
  });
  reveal_ = all.InRealTime().Play(this);
  PopupView::OnOpen(request);
}

void SeasonalWordHuntTutorialView::OnRelease(PopupCompletion) {
  reveal_.Stop();
  pulse_.Stop();
}

void SeasonalWordHuntTutorialView::OnTapped() {
  if (reveal_.IsPlaying()) return reveal_.Finish();
  RequestClose();
}

}  // namespace game
