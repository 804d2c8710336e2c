#pragma once
#include <string>

#include "base/Curve.h"
#include "engine/scene/Template.h"
#include "game/common/Game.h"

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

// How a position or a scale changes from its start value to its end value.
struct RewardCurve {
  bool useCurve = true;  // false: the value does not change
  Curve curve = {};
  RewardEase curveTypeIndex = RewardEase::UseCurve;
  bool reversed = false;

  float At(float t) const;  // returns 0 at the start value and 1 at the end value
};

// How the icons of a reward appear and fly. Times are in seconds.
struct RewardAnimationScriptable {
  float timeAppearing = 1;
  // The icons stop after appearing, at a random distance between both radii from the point where the reward starts.
  struct Disc {
    Vec3 center = {}, normal = {};  // not used, like `range`
    float range = 360;
    float radiusMin = 1, radiusMax = 1.2f;
    float radiusFactor = 0;  // length of a radius of 1, in canvas units
  } disc = {};
  float dispersion = 1;  // how much the angles between the icons vary; 1: completely random
  RewardCurve scaleAppearing = {};
  Vec3 StartScaleAppearing = {}, EndScaleAppearing = {};
  RewardCurve speedAppearing = {};
  float delayAfterAppear = 0;

  float timeGrouping = 1;  // duration of the flight of one icon
  bool allTogether = false;
  float delayBetweenRewards = 0;
  RewardCurve scaleGrouping = {};
  Vec3 EndScaleGrouping = {};
  RewardCurve speedGrouping = {};

  bool waveMovement = false;  // not used; exists for older rewards
  Vec3 waveAxis = {};
};

// A curve with a name by which authors choose it.
struct CurveInfo {
  std::string name;
  Curve curve = {};
};

struct Reward {
  std::string name;
  Template reward;  // template of an icon
  RewardAnimationScriptable rewardAnimation = {};
};

}  // namespace game
