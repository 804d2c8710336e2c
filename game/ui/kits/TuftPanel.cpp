/*
 * Pops a panel into place: its scale is set to 0.8, then swings around 1 by less and less until it
 * rests there.
 */
#include "game/ui/kits/TuftPanel.h"

#include "engine/scene/Transform.h"

namespace game {
constexpr float StartScale = 0.8f, MaxAnimScale = 1.02f, SmallAnimScale = 0.93f, Decay = 0.2f;
constexpr float step = 0.1f;  // seconds

void TuftPanel::TweenToScale() {
  sizeTweenChain_.Stop();
  Place().SetScale(StartScale);
  const auto swing = [this](float scale) { return Place().ScaleTo(scale, step).Ease(Ease::InOutSine); };
  Sequence swings;
  swings.Then(swing(MaxAnimScale).Ease(Ease::OutSine));
  // The swings from here on: 1 - 0.07 * 0.2 = 0.986, 1 + 0.02 * 0.2 = 1.004, 1 - 0.07 * 0.04 =
  // 0.9972.
  swings.Then(swing(1 - (1 - SmallAnimScale) * Decay));
  swings.Then(swing(1 + (MaxAnimScale - 1) * Decay));
  swings.Then(swing(1 - (1 - SmallAnimScale) * Decay * Decay));
  swings.Then(swing(1).Ease(Ease::OutSine));
  sizeTweenChain_ = swings.Play(this);
}

}  // namespace game
