#include "game/island/buildings/SegmentState.h"

#include <algorithm>

#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/RaidData.h"

namespace game {

SegmentState SegmentState::At(int segmentIndex) {
  const PlayerInfo& player = PlayerInfo::Instance();
  const int island = player.currentTowerLevel;
  const auto place = static_cast<std::size_t>(segmentIndex);
  const std::vector<int>& costs = Economy::Current().SegmentsOf(island).at(place).costs;
  SegmentState segment{.level = player.currentTowerSegmentLevels.at(place),
                       .damage = player.damageBuildingPlayerInfo.GetBuildingDamage(island, segmentIndex),
                       .top = static_cast<int>(costs.size())};
  if (segment.damage > 0) {
    segment.price = RaidData::Current().GetRepairCost(segment.level, segment.damage, costs);
  } else if (segment.level < segment.top) {
    segment.price = costs[static_cast<std::size_t>(std::max(segment.level, 0))];
  }
  return segment;
}

}  // namespace game
