#include "game/home/wordhuntpopups/SeasonalWordHuntTutorialView.h"

#include <algorithm>

#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"

namespace game {

static void Set(const Ref<Group>& part, float alpha, float scale) {
  if (!part) return;
  part->SetAlpha(alpha);
  part->Place().SetScale(scale);
}

void SeasonalWordHuntTutorialView::OnInitialize() {
  closeButton->Clicked.Add(this, &SeasonalWordHuntTutorialView::OnTapped);
}

void SeasonalWordHuntTutorialView::StopAll() {
  reveal_.Stop();
  pulse_.Stop();
}

void SeasonalWordHuntTutorialView::OnPrepare(const std::any&) {
  StopAll();
  Set(title, 0, titleStartScale);
  if (continuePrompt) continuePrompt->SetAlpha(0);
  for (const Step& step : steps) {
    if (step.image) step.image->SetScale(0);
    Set(step.text, 0, textStartScale);
    Set(step.arrow, 0, arrowStartScale);
  }
}

float SeasonalWordHuntTutorialView::Pop(Sequence& all, const Ref<Group>& part, float time, float duration) const {
  if (!part) return time;
  all.At(time, part->FadeTo(1, duration).Ease(fadeEase));
  all.At(time, part->Place().ScaleTo(1, duration).Ease(popEase));
  return time + duration;
}

void SeasonalWordHuntTutorialView::OnOpen(const std::shared_ptr<PopupHandle>& request) {
  Sequence all;
  float time = startDelay;
  if (title) time = Pop(all, title, time, titleDuration) - std::min(overlap, titleDuration);
  for (const Step& step : steps) {
    if (step.image) {
      all.At(time, step.image->ScaleTo(1, imageDuration).Ease(popEase));
      time += std::max(imageDuration - overlap, 0.0f);
    }
    time = Pop(all, step.text, time, textDuration);
    time = Pop(all, step.arrow, time, arrowDuration);
  }
  if (continuePrompt) all.At(time, continuePrompt->FadeTo(1, promptDuration).Ease(fadeEase));
  all.Call([this] {
    if (!continuePrompt) return;
    pulse_ = continuePrompt->FadeTo(pulseMinAlpha, pulseDuration)
                 .Ease(Ease::InOutSine)
                 .BackAndForth(Tween::Forever)
                 .InRealTime()
                 .Play(this);
  });
  reveal_ = all.InRealTime().Play(this);
  PopupView::OnOpen(request);
}

void SeasonalWordHuntTutorialView::OnRelease(PopupCompletion) {
  StopAll();
  Set(title, 1, 1);
  if (continuePrompt) continuePrompt->SetAlpha(1);
  for (const Step& step : steps) {
    if (step.image) step.image->SetScale(1);
    Set(step.text, 1, 1);
    Set(step.arrow, 1, 1);
  }
}

void SeasonalWordHuntTutorialView::OnTapped() {
  if (reveal_.IsPlaying()) return reveal_.Finish();
  RequestClose();
}

}  // namespace game
