/*
 * Plays a notice as one sequence: it rises while it fades in, waits, fades out and hides its
 * object. `isShown_` records whether a notice is up, for both the first start and the replacement
 * of a running notice.
 */
#include "game/island/panels/ScreenNotifier.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"

namespace game {

void ScreenNotifier::OnStart() {
  // ShowText may have run before this; its notice must stay visible.
  if (!isShown_) Object().SetActive(false);
}

void ScreenNotifier::ShowText(const std::string& words, float seconds) {
  text->SetText(words);
  // A notice that replaces a visible one continues from the present alpha, without a flash.
  if (!isShown_) canvasGroup->SetAlpha(0);
  isShown_ = true;
  Object().SetActive(true);
  StopTweens(Place());
  StopTweens(canvasGroup);
  const Vec3 place = Place().LocalPosition();
  Place().SetLocalPosition({place.x, 0, place.z});
  Sequence steps;
  steps.Then(Place().MoveTo({place.x, 100, place.z}, 0.3f).Ease(Ease::OutCubic));
  steps.With(canvasGroup->FadeTo(1, 0.3f).Ease(Ease::OutCubic));
  steps.Pause(seconds).Then(canvasGroup->FadeTo(0, 0.3f).Ease(Ease::OutCubic));
  steps.Call([this] { Hide(); });
  steps.Play(this);
}

void ScreenNotifier::Hide() {
  StopTweens(this);
  isShown_ = false;
  Object().SetActive(false);
}

}  // namespace game
