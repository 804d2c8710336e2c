#pragma once
#include "engine/tween/Motion.h"

// The data behind tweens. Game code needs only Tween.h.
namespace engine {

// Microseconds as whole numbers: 0.3 s are exactly 18 frames of 1/60 s, and no step of a sequence is missed.
using TweenTime = std::int64_t;
constexpr TweenTime endless = TweenTime(1) << 60;
inline TweenTime ToTweenTime(double seconds) { return std::llround(std::clamp(seconds, 0.0, 1e9) * 1e6); }

// The swings of a punch or shake.
struct Swings {
  int perSecond = 0;  // 0: no swings, only an ease
  float otherSide = 1;
  bool fading = true;
  float randomness = 0;
};

// A tween is a motion, a call or a list of steps.
struct TweenData {
  struct Step {
    TweenTime start;
    std::shared_ptr<const TweenData> tween;
  };

  std::shared_ptr<const Motion> motion;
  std::function<void()> call;
  std::function<bool()> condition;                       // if set, `call` waits until this returns true
  std::vector<std::function<void()>> lastCalls;          // run after the end of the whole tween
  std::vector<Step, detail::PoolAllocator<Step>> steps;  // sorted by start

  std::optional<engine::Ease> ease;  // null: OutQuad, or InOutSine for each swing
  float overshoot = 1.70158f;
  std::shared_ptr<const base::Curve> curve;
  Swings swings;

  TweenTime delay = 0;
  TweenTime length = 0;  // of one run
  int runs = 1;
  bool backAndForth = false;
  bool realTime = false;
  bool relative = false;
  bool backwards = false;
  bool linked = false;
  base::Ref<base::Referable> link;

  static std::shared_ptr<TweenData> New() {
    return std::allocate_shared<TweenData>(detail::PoolAllocator<TweenData>());
  }
  std::shared_ptr<TweenData> Copy() const {
    return std::allocate_shared<TweenData>(detail::PoolAllocator<TweenData>(), *this);
  }
  static Tween ToTween(std::shared_ptr<const TweenData> data) { return Tween(std::move(data)); }
  static std::shared_ptr<TweenData> CopyOf(const Tween& tween) { return tween.data_->Copy(); }

  TweenTime RunLength() const;  // at least one frame for repeated tweens, which would otherwise never advance
  TweenTime End() const;
  bool IsBack(int run) const { return backAndForth && run % 2 == 1; }
  float Progress(TweenTime time, unsigned seed) const;  // progress of a motion at `time` after its delay

 private:
  float Eased(float t, engine::Ease usual) const;
  float Swing(float t, unsigned seed) const;  // 0 at t = 0 and t = 1
};

}  // namespace engine
