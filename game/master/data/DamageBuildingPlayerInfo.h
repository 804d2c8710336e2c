#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/Record.h"
#include "base/Time.h"
#include "game/Game.h"

namespace game {

struct DamageBuildingData {  // one hit on one building
  int dioramaId = 0, segmentIndex = 0;
  std::string attackerID;  // the rival's name
  static const base::Record& Fields();
};

struct AttackHistoryData {  // the same with its time, for a list of all hits
  int dioramaId = 0, segmentIndex = 0;
  std::string attackerID;
  bool IsFixed = false;
  base::Date attackTime;
  int attackAmount = 0;
  static const base::Record& Fields();
};

// What rivals have damaged on the player's islands.
class DamageBuildingPlayerInfo {
 public:
  Event<> OnChange;
  std::vector<DamageBuildingData> dioramaDamage;  // the latest hit last

  int GetBuildingDamage(int dioramaId, int segmentIndex) const;                        // hits
  const DamageBuildingData* GetDamagedSegment(int dioramaId, int segmentIndex) const;  // the first hit, or null
  std::vector<DamageBuildingData> GetCurrentTowerDamagedSegments(int dioramaId) const;

  void DamageBuilding(int dioramaId, int segmentIndex, const std::string& attackerID);
  void RepairBuilding(int dioramaId, int segmentIndex);
  void ResetTowerProgress();

  static const base::Record& Fields();
};

}  // namespace game
