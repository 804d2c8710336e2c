#pragma once
#include <vector>

#include "base/Turn.h"
#include "game/ui/kits/AnimationViews.h"

namespace game {

// Plays animations one after another, or backwards from the last one.
class AnimationSequenceController : public Component {
 public:
  std::vector<Ref<AbstractAnimationView>> sequence;

  // Takes the place of an earlier one, which goes no further and whose promise is never kept.
  Promise Play(bool forward = true);
  Promise Play(std::vector<Ref<AbstractAnimationView>> views);

 private:
  void PlayStep(std::size_t index, bool forward, const Promise& all);

  base::Turn latest_;
};

}  // namespace game
