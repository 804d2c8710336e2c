#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/Record.h"
#include "base/Time.h"
#include "game/common/Game.h"

namespace game {

struct TimelineRaidData {
  enum class RaidType {
    NONE = 0,
    RECEIVED = 1,          // a rival has damaged a building
    RECEIVED_BLOCKED = 2,  // a shield has blocked the rival
    ATTACK = 3,
    ATTACK_BLOCKED = 4,
    STEAL = 5,
    STEAL_RECEIVED = 6  // a rival has stolen cash
  };
  std::string attackerID;  // the rival's name
  RaidType raidType = RaidType::NONE;
  int amount = 0;  // of stolen cash
  base::Date date;
  bool isAvenged = false;
  static const base::Record& Fields();
};
const base::EnumNames& NamesOf(TimelineRaidData::RaidType);

// The last 100 raids, not sorted by date.
class TimelineRaidInfo {
 public:
  Event<> OnChange;
  std::vector<TimelineRaidData> timeLineRaidData;

  void AddRaidData(const std::string& attackerID, TimelineRaidData::RaidType type, base::Date date, int amount);
  void ClearRaidData();
  // Sets isAvenged for the rival's latest attack that can still be avenged.
  void UpdateAvengeSuccesful(const std::string& avengeAttackerID);

  static const base::Record& Fields();

  // ---- for callers outside this game ----
  void RemoveRaidData(const std::string& attackerID);
};

}  // namespace game
