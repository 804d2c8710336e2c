/*
 * Builds the rings of classic levels, either from pool indexes or from a template, and works out
 * the distance to the next ring.
 */
#include "game/levels/PlatformData.h"

#include "game/levels/LevelDataBuilder.h"

namespace game {
RECORD_FIELDS(PlatformData, platformDifficulty, platformID, platformAngle, offset, platformPrefab)

PlatformData::PlatformData(int difficulty, int id, float angle, float step)
    : platformAngle(angle), offset(step), platformDifficulty(difficulty), platformID(id) {}
PlatformData::PlatformData(const Template& prefab, float angle, float step)
    : platformAngle(angle), offset(step), platformPrefab(prefab) {}

float PlatformData::GetOffset() const {
  // The default is written back, so later reads of `offset` see -15 too. The factor goes only into
  // the result, so repeated calls do not multiply it again; exactly -30 and -10 are not scaled.
  if (offset == 0) offset = -15;
  const bool scaled = offset > -30 && offset < -10;
  return scaled ? offset * LevelDataBuilder::OffsetFactor() : offset;
}

}  // namespace game
