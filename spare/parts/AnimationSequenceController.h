#pragma once
#include <vector>

#include "base/Turn.h"
#include "spare/parts/AnimationViews.h"

namespace game {

// Plays animations one after another. Backwards, the last animation is the first, and each runs backwards.
class AnimationSequenceController : public Component {
 public:
  std::vector<Ref<AbstractAnimationView>> sequence;

  // Stops an earlier Play, whose promise is then never fulfilled.
  Promise Play(bool forward = true);
  Promise Play(std::vector<Ref<AbstractAnimationView>> views);

 private:
  void PlayStep(std::size_t index, bool forward, const Promise& all);

  base::Turn latest_;
};

}  // namespace game
