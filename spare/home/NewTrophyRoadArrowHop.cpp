/*
 * Makes an arrow jump in an arc from one step to the next and then bob above it. MoveOneStep hides
 * the arrow, shows it over the starting step and jumps after a pause; the end of the jump calls
 * IldeArrowAnimation. Horizontal and vertical movement are separate tweens on the same Rect, so
 * each changes just its own coordinate.
 */
#include "spare/home/NewTrophyRoadArrowHop.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/ui/Rect.h"

namespace game {

// Null for an index outside the list as well as for an empty entry, so callers need one check.
const Rect* NewTrophyRoadArrowHop::StepAt(int index) const {
  return index >= 0 && index < static_cast<int>(steps.size()) ? steps[static_cast<std::size_t>(index)].Get() : nullptr;
}

// Starts from the position at the beginning of the tween.
Tween NewTrophyRoadArrowHop::MoveTo(int axis, float to, float seconds) const {
  const Ref<Rect> arrow = arrowPivot;
  return Change(0, 1, seconds, [arrow, axis, to, from = std::optional<float>()](double share) mutable {
    if (!arrow) return;
    Vec2 place = arrow->Position();
    float& moved = axis == 0 ? place.x : place.y;
    // Read on the first update, not at creation: the falling half of a hop must start from the
    // height that the rising half reached.
    if (!from) from = moved;
    moved = Mix(*from, to, static_cast<float>(share));
    arrow->SetPosition(place);
  });
}

void NewTrophyRoadArrowHop::MoveOneStep(int startingStep) {
  constexpr int lastStart = 5;
  constexpr float hidden = 0.1f, rest = 0.8f;
  // A start of 7 becomes 5, and the jump then leads to step 6.
  const int first = std::clamp(startingStep, 0, lastStart);
  if (!StepAt(first) || !arrowPivot) return;  // the arrow stays where it is
  // An endless bob from the last jump would otherwise keep changing the height.
  StopTweens(this);
  arrowPivot->Object().SetActive(false);
  const auto appear = [this, first] {
    const Rect* const step = StepAt(first);
    if (!step || !arrowPivot) return;
    arrowPivot->SetPosition(step->Position());
    arrowPivot->Object().SetActive(true);
  };
  const auto jump = [this, first] {
    // Looked up when the jump begins, because the list may have changed during the pause.
    const Rect* const next = StepAt(first + 1);
    if (!next) return;
    const Vec2 target = next->Position();
    Sequence hop;
    hop.Then(MoveTo(1, target.y + stepUpAmplitude, stepMovingTime / 2).Ease(stepYEaseIn));
    hop.Then(MoveTo(1, target.y, stepMovingTime / 2).Ease(stepYEaseOut));
    hop.Call([this, first] { IldeArrowAnimation(first); });
    // Placed at time 0, beside the two vertical halves. With a time of 1 and a target height of
    // 40, Y goes to 140 and back to 40 in half a second each, while X takes the full second.
    hop.At(0, MoveTo(0, target.x, stepMovingTime).Ease(stepXEase)).Play(this);
  };
  CallAfter(this, RealSeconds(hidden), appear);
  CallAfter(this, RealSeconds(hidden + rest), jump);
}

void NewTrophyRoadArrowHop::IldeArrowAnimation(int startingStep) {
  constexpr float height = 10, seconds = 0.6f;
  const Rect* const step = StepAt(startingStep + 1);
  if (!step || !arrowPivot) return;
  // Swings between the present height and 10 above the step, so the arrow must already rest at the
  // step's height.
  MoveTo(1, step->Position().y + height, seconds).Ease(Ease::Linear).BackAndForth(Tween::Forever).Play(this);
}

}  // namespace game
