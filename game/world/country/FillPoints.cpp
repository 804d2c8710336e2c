/*
 * Adds up the points of each configured threshold that the completed part of a level reaches, and
 * returns 0 below them.
 */
#include "game/world/country/FillPoints.h"

#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"

namespace game {

float FillPoints::GetActualProgress(float percentage) {
  const VortelWorldMapConfig& config = Config<VortelWorldMapConfig>();
  float points = 0;
  // Each threshold is tested on its own, so their order does not matter.
  if (percentage >= config.worldMapFillPercent0) points += config.worldMapFillPoint0;
  if (percentage >= config.worldMapFillPercent1) points += config.worldMapFillPoint1;
  if (percentage >= config.worldMapFillPercent2) points += config.worldMapFillPoint2;
  if (percentage >= config.worldMapFillPercent3) points += config.worldMapFillPoint3;
  return points;
}

}  // namespace game
