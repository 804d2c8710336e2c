/*
 * Runs a list of animations as a chain in which the promise of each view starts the next step, and
 * fulfils one shared promise at the end.
 */
#include "spare/parts/AnimationSequenceController.h"

#include <utility>

namespace game {

Promise AnimationSequenceController::Play(std::vector<Ref<AbstractAnimationView>> views) {
  sequence = std::move(views);
  return Play(true);
}

Promise AnimationSequenceController::Play(bool forward) {
  if (forward) {
    // Hides the views at their start, so that later ones stay out of sight until their turn.
    for (const Ref<AbstractAnimationView>& view : sequence) {
      if (view) view->Rewind(false);
    }
  }
  const Promise all;
  latest_.Next();
  // For an empty list, the last index wraps to a huge value, and PlayStep resolves at once.
  PlayStep(forward ? 0 : sequence.size() - 1, forward, all);
  return all;
}

void AnimationSequenceController::PlayStep(std::size_t index, bool forward, const Promise& all) {
  if (index >= sequence.size()) return all.Resolve();  // also if the index has wrapped below 0
  const Ref<AbstractAnimationView> view = sequence[index];
  const std::size_t next = forward ? index + 1 : index - 1;
  if (!view) return PlayStep(next, forward, all);
  view->Play(false, forward).WhenResolved(latest_.Only([this, next, forward, all] { PlayStep(next, forward, all); }));
}

}  // namespace game
