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
  latest_.Next();
  PlayStep(0, forward, all);
  return all;
}

void AnimationSequenceController::PlayStep(std::size_t step, bool forward, const Promise& all) {
  if (step >= sequence.size()) return all.Resolve();
  const Ref<AbstractAnimationView> view = sequence[forward ? step : sequence.size() - 1 - step];
  if (!view) return PlayStep(step + 1, forward, all);
  view->Play(false, forward).WhenResolved(latest_.Only([this, step, forward, all] {
    PlayStep(step + 1, forward, all);
  }));
}

}  // namespace game
