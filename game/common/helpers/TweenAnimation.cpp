#include "game/common/helpers/TweenAnimation.h"

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"

namespace game {

void TweenAnimation::DORestart() {
  Show(0);
  direction_ = 1;
}
void TweenAnimation::DORewind() {
  Show(0);
  direction_ = 0;
}
void TweenAnimation::DOComplete() {
  direction_ = 0;
  if (loops >= 0) Show(static_cast<float>(std::max(loops, 1)));
}

void TweenAnimation::OnFrame() {
  if (direction_ == 0) return;
  const float seconds = speed * (inRealTime ? Clock::RealFrameTime() : Clock::FrameTime());
  const float end = loops < 0 ? INFINITY : static_cast<float>(std::max(loops, 1));
  const float step = duration > 0 ? seconds / duration : 1;
  const float next = std::clamp(cycles_ + static_cast<float>(direction_) * step, 0.0f, end);
  if (next == (direction_ > 0 ? end : 0)) direction_ = 0;
  Show(next);
}

void TweenAnimation::Show(float cycles) {
  cycles_ = cycles;
  const float part = cycles - std::floor(cycles);
  if (show) show(Evaluate(ease, part == 0 && cycles > 0 ? 1 : part));
}

void TweenAnimation::SetActiveAnimated(bool state, bool reversed) {
  hiding_.Stop();
  if (state) Object().SetActive(true);
  state == reversed ? DOPlayBackwards() : DORestart();
  if (state) return;
  hiding_ = CallAfter(this, RealSeconds(loops < 0 ? 0 : duration), [this] { Object().SetActive(false); });
}

void SetActive(const TweenAnimations& animations, bool state) {
  for (const Ref<TweenAnimation>& animation : animations) {
    if (animation) animation->Object().SetActive(state);
  }
}
void SetActiveAnimated(const TweenAnimations& animations, bool state, bool reversed) {
  for (const Ref<TweenAnimation>& animation : animations) {
    if (animation) animation->SetActiveAnimated(state, reversed);
  }
}

void RestartInRealTime(const TweenAnimations& animations) {
  for (const Ref<TweenAnimation>& animation : animations) {
    if (!animation || !animation->IsAwake()) continue;
    animation->inRealTime = true;
    animation->DORestart();
  }
}
void DORewind(const TweenAnimations& animations) {
  for (const Ref<TweenAnimation>& animation : animations) {
    if (animation) animation->DORewind();
  }
}

void DORestart(const TweenAnimations& animations) {
  for (const Ref<TweenAnimation>& animation : animations) animation->DORestart();
}
void DOPlay(const TweenAnimations& animations) {
  for (const Ref<TweenAnimation>& animation : animations) animation->DOPlay();
}
void DOComplete(const TweenAnimations& animations) {
  for (const Ref<TweenAnimation>& animation : animations) animation->DOComplete();
}

}  // namespace game
