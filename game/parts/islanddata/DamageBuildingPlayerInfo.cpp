#include "game/parts/islanddata/DamageBuildingPlayerInfo.h"

#include <algorithm>

namespace game {

RECORD_FIELDS(DamageBuildingData, dioramaId, segmentIndex, attackerID)
RECORD_FIELDS(AttackHistoryData, dioramaId, segmentIndex, attackerID, IsFixed, attackTime, attackAmount)
RECORD_FIELDS(DamageBuildingPlayerInfo, dioramaDamage)

static auto HitsOn(int dioramaId, int segmentIndex) {
  return [=](const DamageBuildingData& hit) { return hit.dioramaId == dioramaId && hit.segmentIndex == segmentIndex; };
}

int DamageBuildingPlayerInfo::GetBuildingDamage(int dioramaId, int segmentIndex) const {
  return static_cast<int>(std::ranges::count_if(dioramaDamage, HitsOn(dioramaId, segmentIndex)));
}

const DamageBuildingData* DamageBuildingPlayerInfo::GetDamagedSegment(int dioramaId, int segmentIndex) const {
  const auto found = std::ranges::find_if(dioramaDamage, HitsOn(dioramaId, segmentIndex));
  return found == dioramaDamage.end() ? nullptr : &*found;
}

std::vector<DamageBuildingData> DamageBuildingPlayerInfo::GetCurrentTowerDamagedSegments(int dioramaId) const {
  std::vector<DamageBuildingData> hits;
  std::ranges::copy_if(dioramaDamage, std::back_inserter(hits),
                       [=](const DamageBuildingData& hit) { return hit.dioramaId == dioramaId; });
  return hits;
}

void DamageBuildingPlayerInfo::DamageBuilding(int dioramaId, int segmentIndex, const std::string& attackerID) {
  dioramaDamage.push_back({dioramaId, segmentIndex, attackerID});
  OnChange.Raise();
}
void DamageBuildingPlayerInfo::RepairBuilding(int dioramaId, int segmentIndex) {
  std::erase_if(dioramaDamage, HitsOn(dioramaId, segmentIndex));
  OnChange.Raise();
}
void DamageBuildingPlayerInfo::ResetTowerProgress() {
  dioramaDamage.clear();
  OnChange.Raise();
}

}  // namespace game
