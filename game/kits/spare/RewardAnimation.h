#pragma once
#include <string>

#include "base/Curve.h"
#include "engine/scene/Template.h"
#include "game/Game.h"

namespace game {

enum class RewardEase {
  UseCurve,
  EaseInQuad,
  EaseOutQuad,
  EaseInOutQuad,
  EaseInCubic,
  EaseOutCubic,
  EaseInOutCubic,
  EaseInQuart,
  EaseOutQuart,
  EaseInOutQuart,
  EaseInQuint,
  EaseOutQuint,
  EaseInOutQuint,
  EaseInSine,
  EaseOutSine,
  EaseInOutSine,
  EaseInExpo,
  EaseOutExpo,
  EaseInOutExpo,
  EaseInCirc,
  EaseOutCirc,
  EaseInOutCirc,
  Linear,
  Spring,
  EaseInBounce,
  EaseOutBounce,
  EaseInOutBounce,
  EaseInBack,
  EaseOutBack,
  EaseInOutBack,
  EaseInElastic,
  EaseOutElastic,
  EaseInOutElastic
};

// How a place or a scale goes from its first to its last value.
struct RewardCurve {
  bool useCurve = true;  // off: it stays as it is
  Curve curve = {};
  RewardEase curveTypeIndex = RewardEase::UseCurve;
  bool reversed = false;

  float At(float t) const;  // 0 at the first value, 1 at the last one
};

// How the icons of a reward come out and fly. Times in seconds.
struct RewardAnimationScriptable {
  float timeAppearing = 1;
  struct Disc {
    Vec3 center = {}, normal = {};
    float range = 360;
    float radiusMin = 1, radiusMax = 1.2f;
    float radiusFactor = 0;  // canvas units
  } disc = {};               // where they come to lie, around the origin; only its radii count
  float dispersion = 1;      // how much their angles differ; 1: as they like
  RewardCurve scaleAppearing = {};
  Vec3 StartScaleAppearing = {}, EndScaleAppearing = {};
  RewardCurve speedAppearing = {};
  float delayAfterAppear = 0;

  float timeGrouping = 1;  // the flight of one icon
  bool allTogether = false;
  float delayBetweenRewards = 0;
  RewardCurve scaleGrouping = {};
  Vec3 EndScaleGrouping = {};
  RewardCurve speedGrouping = {};

  bool waveMovement = false;  // kept for older rewards: nothing moves in waves
  Vec3 waveAxis = {};
};

// A curve that authors can choose by its name.
struct CurveInfo {
  std::string name;
  Curve curve = {};
};

struct Reward {
  std::string name;
  Template reward;  // of an icon
  RewardAnimationScriptable rewardAnimation = {};
};

}  // namespace game
