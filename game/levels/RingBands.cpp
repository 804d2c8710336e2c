/*
 * Turns the difficulty curve into ring counts for each band, and draws the band and the turn of
 * single rings from the shared dice. Each draw advances those dice, so the order of calls affects
 * what later callers get.
 */
#include "game/levels/RingBands.h"

#include "base/Random.h"
#include "game/common/Game.h"
#include "game/levels/rings/TowerConfig.h"

namespace game {
static constexpr int Divider = 3;  // the counts in TowerConfig are this many times the number of rings

std::optional<RingBands::Rings> RingBands::RingsOfLevel(const TowerConfig& curve, int level) {
  // A negative level becomes a huge index here, so it fails the size check below like one past the
  // end.
  const auto index = static_cast<std::size_t>(level);
  for (const auto* counts : {&curve.beginCount, &curve.easyCount, &curve.midCount, &curve.hardCount}) {
    if (index >= counts->size()) return std::nullopt;
  }
  return Rings{curve.beginCount[index] / Divider, curve.easyCount[index] / Divider, curve.midCount[index] / Divider,
               curve.hardCount[index] / Divider};
}

int RingBands::Draw(int band) {
  // Each call rolls anew. For band 2 that gives 5% band 0, 4.75% band 1 (5% of the other 95%) and
  // 90.25% band 2.
  const auto isRare = [] { return Random::Shared().Below(100) < 5; };
  switch (band) {
    case 1:
      return isRare() ? 0 : 1;
    case 2:
      return isRare() ? 0 : isRare() ? 1 : 2;
    case 3:
      return isRare() ? 2 : isRare() ? 1 : 3;
    default:
      return 0;
  }
}

float RingBands::TurnAfter(int band) {
  // The band is used as an index without a check, so it must be from 0 to 3.
  constexpr int turns[Count][2] = {{20, 60}, {60, 80}, {80, 120}, {90, 180}};
  return Turn(turns[band][0], turns[band][1]);
}

float RingBands::Turn(int least, int end) {
  // Only the sign is used. Between stops below its end, so -5 to -1 and 0 to 4 are equally likely.
  const int direction = Random::Shared().Between(-5, 5);
  const int step = Random::Shared().Between(least, end);
  return static_cast<float>(direction < 0 ? -step : step);
}

}  // namespace game
