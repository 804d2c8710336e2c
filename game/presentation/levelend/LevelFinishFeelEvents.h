#pragma once
#include <cstdint>
#include <functional>
#include <optional>

#include "base/Event.h"
#include "game/Game.h"

namespace game {
class BonusEndPlatformView;

// What happens at the end of a level, for everybody who makes it a feast. Raising does nothing while all of that is
// switched off.
class LevelFinishFeelEvents {
 public:
  // Plays the multiplied score and writes it with setScore as it grows. The run waits for its end.
  using PayoffHandler = std::function<Routine(std::int64_t oldScore, std::int64_t newScore, int multiplier,
                                              std::function<void(std::int64_t)> setScore)>;

  inline static Event<bool, Vec3> FinishHit;  // in fever, where
  inline static Event<> BonusStarted;
  inline static Event<int> MultiplierStepped;
  inline static Event<Vec3, std::optional<Color>> MultiplierPlatformPassed;
  inline static Event<Ref<BonusEndPlatformView>, Vec3> FinalHit;
  inline static PayoffHandler Payoff;  // assigned and cleared by its one owner

  static bool Enabled();
  static bool AnyEnabled();  // also when only the score streak multiplies

  static void RaiseFinishHit(bool onFever, Vec3 position);
  static void RaiseBonusStarted();
  static void RaiseMultiplierStepped(int value);
  static void RaiseMultiplierPlatformPassed(Vec3 position, std::optional<Color> platformColor);
  static void RaiseFinalHit(Ref<BonusEndPlatformView> platform, Vec3 position);
};

}  // namespace game
