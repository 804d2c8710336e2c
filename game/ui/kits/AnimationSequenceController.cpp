#include "game/ui/kits/AnimationSequenceController.h"

#include <utility>

namespace game {

Promise AnimationSequenceController::Play(std::vector<Ref<AbstractAnimationView>> views) {
  sequence = std::move(views);
  return Play(true);
}

Promise AnimationSequenceController::Play(bool forward) {
  if (forward) {
    for (const Ref<AbstractAnimationView>& view : sequence) {
      if (view) view->Rewind(false);
    }
  }
  const Promise all;
  const int turn = ++latestTurn_;
  PlayStep(turn, 0, forward, all);
  return all;
}

void AnimationSequenceController::PlayStep(int turn, std::size_t step, bool forward, const Promise& all) {
  if (turn != latestTurn_) return;
  if (step >= sequence.size()) return all.Resolve();
  const Ref<AbstractAnimationView> view = sequence[forward ? step : sequence.size() - 1 - step];
  if (!view) return PlayStep(turn, step + 1, forward, all);
  view->Play(false, forward).WhenResolved([self = Ref<AnimationSequenceController>(this), turn, step, forward, all] {
    if (self) self->PlayStep(turn, step + 1, forward, all);
  });
}

}  // namespace game
