#pragma once
#include "engine/tween/Motion.h"

// How tweens are described. Game code needs only Tween.h.
namespace engine {

// Microseconds: whole numbers, so that 0.3 s are exactly 18 frames of 1/60 s and no step of a sequence is missed.
using TweenTime = std::int64_t;
constexpr TweenTime endless = TweenTime(1) << 60;
inline TweenTime ToTweenTime(double seconds) { return std::llround(std::clamp(seconds, 0.0, 1e9) * 1e6); }

// How a punch or shake swings.
struct Swings {
  int perSecond = 0;  // 0: it does not swing, it eases
  float otherSide = 1;
  bool fading = true;
  float randomness = 0;
};

// A tween is a motion, a call, or steps.
struct TweenData {
  struct Step {
    TweenTime start;
    std::shared_ptr<const TweenData> tween;
  };

  std::shared_ptr<const Motion> motion;
  std::function<void()> call;
  std::function<bool()> condition;                       // of a late call: it waits for this
  std::vector<std::function<void()>> lastCalls;          // when the whole has come to its end
  std::vector<Step, detail::PoolAllocator<Step>> steps;  // by their start

  std::optional<engine::Ease> ease;  // none: OutQuad, or InOutSine for each swing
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

  TweenTime RunLength() const;  // a repeated one takes at least a frame, or it would never get on
  TweenTime End() const;
  bool IsBack(int run) const { return backAndForth && run % 2 == 1; }
  float Progress(TweenTime time, unsigned seed) const;  // of a motion, this long after the delay

 private:
  float Eased(float t, engine::Ease usual) const;
  float Swing(float t, unsigned seed) const;  // 0 at 0 and at 1
};

}  // namespace engine
