#pragma once
#include <cstdint>
#include <functional>
#include <optional>

#include "base/Event.h"
#include "game/common/Game.h"

namespace game {
class BonusEndPlatformView;

// Events at the end of a level, for its effects. The functions that raise them do nothing while the effects are
// switched off.
class LevelFinishFeelEvents {
 public:
  // Shows how the score is multiplied, and calls `setScore` with each value while it grows. The run waits until the
  // routine has ended.
  using PayoffHandler = std::function<Routine(std::int64_t oldScore, std::int64_t newScore, int multiplier,
                                              std::function<void(std::int64_t)> setScore)>;

  // Passes whether the ball was in fever, and the position.
  inline static Event<bool, Vec3> FinishHit;
  inline static Event<> BonusStarted;
  inline static Event<int> MultiplierStepped;
  inline static Event<Vec3, std::optional<Color>> MultiplierPlatformPassed;
  inline static Event<Ref<BonusEndPlatformView>, Vec3> FinalHit;
  inline static PayoffHandler Payoff;  // set and cleared by a single owner

  static bool Enabled();
  // Also true if only VTL_ScoreStreak::multiplierScore is on: the multiplier is then shown without the other effects.
  static bool AnyEnabled();

  static void RaiseFinishHit(bool onFever, Vec3 position);
  static void RaiseBonusStarted();
  static void RaiseMultiplierStepped(int value);
  static void RaiseMultiplierPlatformPassed(Vec3 position, std::optional<Color> platformColor);
  static void RaiseFinalHit(Ref<BonusEndPlatformView> platform, Vec3 position);
};

}  // namespace game
