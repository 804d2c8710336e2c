/*
 * Drives scale and alpha with one linear tween from 0 to 1; ScaleAt bends the scale, while alpha
 * follows the time itself. Play stops the running animation before it sets the start state.
 * Disabling the component ends the animation without calling `completed` and leaves full size and
 * alpha.
 */
#include "game/parts/popups/PopupTransition.h"

#include <numbers>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "game/parts/sound/SagaMapSoundManager.h"

namespace game {

// Scale of the popup over the time of its opening or closing, from 0 to 1.
static float ScaleAt(float time, bool appearing) {
  // The test for the end gives exactly 0, which the rounded cosine could miss.
  if (!appearing) return time < 1 ? std::cos(time * std::numbers::pi_v<float> / 2) : 0;
  // At time 0.5, left is -0.5 and the result is 1 - 0.338 + 0.425 = 1.087.
  const float left = time - 1;
  return 1 + 2.70158f * left * left * left + 1.70158f * left * left;  // slightly above 1 on the way
}

void PopupTransition::Play(bool appearing, std::function<void()> completed) {
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Swoosh, appearing ? 1 : 0.8f);
  running_.Stop();
  SetState(appearing ? 0.0f : 1.0f);
  const auto show = [this, appearing](double time) {
    const auto t = static_cast<float>(time);
    SetState(ScaleAt(t, appearing), appearing ? t : 1 - t);
  };
  // Here `completed` runs before Play returns, so callers must be ready for it by then.
  if (duration <= 0) {
    show(1);
    if (completed) completed();
    return;
  }
  const Tween change = Change(0, 1, duration, show).Ease(Ease::Linear);
  running_ = Sequence().Then(change).Call(std::move(completed)).InRealTime().Play(this);
}

void PopupTransition::SetState(float scale, float alpha) {
  if (target) target->SetScale({scale, scale, 1});
  if (const Ref<Group> group = Get<Group>()) group->SetAlpha(alpha);
}
void PopupTransition::SetState(float scale) { SetState(scale, std::clamp(scale, 0.0f, 1.0f)); }

void PopupTransition::OnDisabled() {
  running_.Stop();
  SetState(1);
}

}  // namespace game
