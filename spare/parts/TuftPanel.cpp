/*
 * Plays the swings as one chain, so that a new call can stop the old one and begin again.
 */
#include "spare/parts/TuftPanel.h"

#include "engine/scene/Transform.h"

namespace game {

void TuftPanel::TweenToScale() {
  constexpr float step = AnimDuration / BounceNumber;
  sizeTweenChain_.Stop();
  Place().SetScale(StartScale);
  const auto swing = [this](float scale) { return Place().ScaleTo(scale, step).Ease(Ease::InOutSine); };
  // The scale runs from 0.8 through 1.02, 0.986, 1.004 and 0.9972 to 1, in steps of 0.1 seconds.
  Sequence swings;
  swings.Then(swing(MaxAnimScale).Ease(Ease::OutSine));
  swings.Then(swing(1 - (1 - SmallAnimScale) * Decay));
  swings.Then(swing(1 + (MaxAnimScale - 1) * Decay));
  swings.Then(swing(1 - (1 - SmallAnimScale) * Decay * Decay));
  swings.Then(swing(1).Ease(Ease::OutSine));
  sizeTweenChain_ = swings.InRealTime().Play(this);
}

}  // namespace game
