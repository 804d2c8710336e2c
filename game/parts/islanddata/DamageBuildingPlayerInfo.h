#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/Record.h"
#include "base/Time.h"
#include "game/common/Game.h"

namespace game {

struct DamageBuildingData {  // a hit on a building
  int dioramaId = 0, segmentIndex = 0;
  std::string attackerID;  // the rival's name
  static const base::Record& Fields();
};

struct AttackHistoryData {  // for callers outside this game: a hit with its time
  int dioramaId = 0, segmentIndex = 0;
  std::string attackerID;
  bool IsFixed = false;
  base::Date attackTime;
  int attackAmount = 0;
  static const base::Record& Fields();
};

// The damage that rivals have done to the player's islands.
class DamageBuildingPlayerInfo {
 public:
  Event<> OnChange;
  std::vector<DamageBuildingData> dioramaDamage;  // the latest hit is last

  int GetBuildingDamage(int dioramaId, int segmentIndex) const;  // number of hits
  std::vector<DamageBuildingData> GetCurrentTowerDamagedSegments(int dioramaId) const;

  void DamageBuilding(int dioramaId, int segmentIndex, const std::string& attackerID);
  void RepairBuilding(int dioramaId, int segmentIndex);
  void ResetTowerProgress();

  static const base::Record& Fields();

  // ---- for callers outside this game ----
  const DamageBuildingData* GetDamagedSegment(int dioramaId, int segmentIndex) const;  // the first hit, or null
};

}  // namespace game
