#include "engine/tween/Tween.h"

#include <limits>

#include "base/Curve.h"
#include "engine/platform/Clock.h"
#include "engine/tween/TweenData.h"

namespace engine {
namespace {
constexpr TweenTime shortestRepetition = 17'000;

class NumberMotion final : public Motion {
 public:
  NumberMotion(double from, double to, std::function<void(double)> set) : from_(from), to_(to), set_(std::move(set)) {}
  std::unique_ptr<Motion> Copy() const override { return std::make_unique<NumberMotion>(*this); }
  void Begin(bool) override {}
  void Show(float progress) override { set_(detail::Between(from_, to_, progress)); }

 private:
  double from_, to_;
  std::function<void(double)> set_;
};

float RandomHeight(unsigned seed, int swing) {  // 0 to 1; always the same for the same seed and swing
  unsigned bits = seed * 2654435761u + static_cast<unsigned>(swing) * 2246822519u;
  bits = (bits ^ (bits >> 15)) * 2654435761u;
  return static_cast<float>((bits ^ (bits >> 13)) & 0xffff) / 0xffff;
}
}  // namespace

float TweenData::Eased(float t, engine::Ease usual) const {
  return curve ? curve->At(t * curve->Length()) : Evaluate(ease.value_or(usual), t, overshoot);
}

float TweenData::Swing(float t, unsigned seed) const {
  const int count = std::max(2, static_cast<int>(swings.perSecond * static_cast<double>(length) / 1e6));
  const auto number = static_cast<float>(count);
  const auto endOf = [&](int swing) {  // if the swings fade, later ones take longer
    const float done = static_cast<float>(swing + 1) / number;
    return swings.fading ? done * (done * number + 1) / (number + 1) : done;
  };
  const auto heightOf = [&](int swing) {
    if (swing < 0 || swing >= count - 1) return 0.0f;
    const float height = (swings.fading ? 1 - static_cast<float>(swing) / number : 1) *
                         (1 - swings.randomness * RandomHeight(seed, swing));
    return swing % 2 == 0 ? height : -height * swings.otherSide;
  };
  int swing = 0;
  while (swing < count - 1 && t >= endOf(swing)) ++swing;
  const float begin = swing > 0 ? endOf(swing - 1) : 0;
  const float part = Eased((t - begin) / (endOf(swing) - begin), Ease::InOutSine);
  return heightOf(swing - 1) + (heightOf(swing) - heightOf(swing - 1)) * part;
}

TweenTime TweenData::RunLength() const { return runs == 1 ? length : std::max(length, shortestRepetition); }

TweenTime TweenData::End() const {
  if (runs == Tween::Forever || length >= endless) return endless;
  return std::min(delay + RunLength() * runs, endless);
}

float TweenData::Progress(TweenTime time, unsigned seed) const {
  const TweenTime one = RunLength();
  TweenTime run = 0;
  float t = time < 0 ? 0 : 1;
  if (one > 0 && time >= 0) {
    run = time / one;
    if (runs != Tween::Forever) run = std::min<TweenTime>(run, runs - 1);
    t = static_cast<float>(static_cast<double>(time - run * one) / static_cast<double>(one));
  }
  if (backAndForth && run % 2 == 1) t = 1 - t;

  if (swings.perSecond > 0) {
    t = Swing(t, seed);
  } else {
    t = Eased(t, Ease::OutQuad);
    if (relative && !backAndForth) t += static_cast<float>(run);
  }
  return backwards ? 1 - t : t;
}

template <class Edit>
static Tween With(const std::shared_ptr<const TweenData>& data, Edit edit) {
  const std::shared_ptr<TweenData> copy = data->Copy();
  edit(*copy);
  return TweenData::ToTween(copy);
}

Tween Tween::Ease(engine::Ease ease, float overshoot) const {
  return With(data_, [&](TweenData& data) {
    data.ease = ease;
    data.overshoot = overshoot;
    data.curve = nullptr;
  });
}
Tween Tween::Ease(const base::Curve& curve) const {
  return With(data_, [&](TweenData& data) { data.curve = std::make_shared<base::Curve>(curve); });
}
Tween Tween::Delay(float seconds) const {
  return With(data_, [&](TweenData& data) { data.delay = ToTweenTime(seconds); });
}
Tween Tween::Repeat(int times) const {
  return With(data_, [&](TweenData& data) {
    data.runs = times < 0 ? Forever : std::max(times, 1);
    data.backAndForth = false;
  });
}
Tween Tween::BackAndForth(int times) const {
  return With(data_, [&](TweenData& data) {
    data.runs = times < 0 ? Forever : std::max(times, 1);
    data.backAndForth = true;
  });
}
Tween Tween::InRealTime() const {
  return With(data_, [](TweenData& data) { data.realTime = true; });
}
Tween Tween::Relative() const {
  return With(data_, [](TweenData& data) { data.relative = true; });
}
Tween Tween::Backwards() const {
  return With(data_, [](TweenData& data) { data.backwards = true; });
}
Tween Tween::Punch(int swingsPerSecond, float elasticity) const {
  return With(data_, [&](TweenData& data) { data.swings = {std::max(swingsPerSecond, 1), elasticity}; });
}
Tween Tween::Shake(int swingsPerSecond, bool fading, float randomness) const {
  return With(data_, [&](TweenData& data) { data.swings = {std::max(swingsPerSecond, 1), 1, fading, randomness}; });
}
Tween Tween::EndWith(base::Ref<base::Referable> object) const {
  return With(data_, [&](TweenData& data) {
    data.linked = true;
    data.link = object;
  });
}
float Tween::Duration() const {
  const TweenTime end = data_->End();
  return end < endless ? static_cast<float>(static_cast<double>(end) / 1e6) : std::numeric_limits<float>::infinity();
}

TweenData& Sequence::Own() {
  if (!data_) {
    data_ = TweenData::New();
  } else if (data_.use_count() > 1) {
    data_ = data_->Copy();
  }
  return *data_;
}

Sequence& Sequence::Add(TweenTime start, const Tween& tween) {
  TweenData& data = Own();
  const auto later = std::ranges::upper_bound(data.steps, start, {}, &TweenData::Step::start);
  data.steps.insert(later, {start, tween.data_});
  data.length = std::min(std::max(data.length, start + tween.data_->End()), endless);
  last_ = start;
  return *this;
}

Sequence& Sequence::Then(Tween next) { return Add(Own().length, next); }
Sequence& Sequence::With(Tween other) { return Add(last_, other); }
Sequence& Sequence::At(float seconds, Tween tween) { return Add(ToTweenTime(seconds), tween); }
Sequence& Sequence::Pause(float seconds) {
  last_ = Own().length;
  data_->length = std::min(last_ + ToTweenTime(seconds), endless);
  return *this;
}

static Tween ToCall(std::function<void()> action) {
  const std::shared_ptr<TweenData> data = TweenData::New();
  data->call = std::move(action);
  return TweenData::ToTween(data);
}
Sequence& Sequence::Call(std::function<void()> action) { return Then(ToCall(std::move(action))); }
Sequence& Sequence::CallAt(float seconds, std::function<void()> action) {
  return At(seconds, ToCall(std::move(action)));
}

Sequence::operator Tween() const { return Tween(data_ ? data_ : TweenData::New()); }

Tween detail::MakeTween(std::shared_ptr<const Motion> motion, float seconds) {
  const std::shared_ptr<TweenData> data = TweenData::New();
  data->motion = std::move(motion);
  data->length = ToTweenTime(seconds);
  return TweenData::ToTween(data);
}

Tween WithLastCall(const Tween& tween, std::function<void()> action) {
  const std::shared_ptr<TweenData> data = TweenData::CopyOf(tween);
  data->lastCalls.push_back(std::move(action));
  return TweenData::ToTween(data);
}

Tween Change(double from, double to, float seconds, std::function<void(double)> set) {
  return detail::MakeTween(
      std::allocate_shared<NumberMotion>(detail::PoolAllocator<NumberMotion>(), from, to, std::move(set)), seconds);
}

Playback CallAfter(base::Ref<base::Referable> owner, base::Wait wait, std::function<void()> action) {
  const std::shared_ptr<TweenData> data = TweenData::New();
  data->call = std::move(action);
  data->realTime = wait.realTime > 0;
  data->delay = ToTweenTime(data->realTime ? wait.realTime : wait.gameTime);
  data->condition = std::move(wait.condition);
  if (wait.moment == base::Wait::Moment::PhysicsStep) {
    data->condition = [before = Clock::StepStart()] { return Clock::StepStart() != before; };
  }
  return TweenData::ToTween(data).Play(owner);
}

}  // namespace engine
