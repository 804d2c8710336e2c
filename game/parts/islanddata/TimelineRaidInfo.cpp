#include "game/parts/islanddata/TimelineRaidInfo.h"

#include <algorithm>
#include <ranges>

namespace game {
using Type = TimelineRaidData::RaidType;

ENUM_NUMBERS(TimelineRaidData::RaidType, NONE, RECEIVED, RECEIVED_BLOCKED, ATTACK, ATTACK_BLOCKED, STEAL,
             STEAL_RECEIVED)
RECORD_FIELDS(TimelineRaidData, attackerID, raidType, amount, date, isAvenged)
RECORD_FIELDS(TimelineRaidInfo, timeLineRaidData)

static constexpr double HoursToAvenge = 49;
static constexpr std::ptrdiff_t mostRaids = 100;  // limited, since the raids are stored with each change of PlayerInfo

void TimelineRaidInfo::AddRaidData(const std::string& attackerID, Type type, Date date, int amount) {
  timeLineRaidData.push_back({attackerID, type, amount, date});
  const std::ptrdiff_t old = std::ssize(timeLineRaidData) - mostRaids;
  if (old > 0) timeLineRaidData.erase(timeLineRaidData.begin(), timeLineRaidData.begin() + old);
  OnChange.Raise();
}
void TimelineRaidInfo::RemoveRaidData(const std::string& attackerID) {
  std::erase_if(timeLineRaidData, [&](const TimelineRaidData& raid) { return raid.attackerID == attackerID; });
  OnChange.Raise();
}
void TimelineRaidInfo::ClearRaidData() {
  timeLineRaidData.clear();
  OnChange.Raise();
}

void TimelineRaidInfo::UpdateAvengeSuccesful(const std::string& avengeAttackerID) {
  const Date now = Date::UtcNow();
  for (TimelineRaidData& raid : timeLineRaidData | std::views::reverse) {
    const bool isAttack = raid.raidType == Type::RECEIVED || raid.raidType == Type::RECEIVED_BLOCKED;
    if (!isAttack || raid.isAvenged || raid.attackerID != avengeAttackerID) continue;
    if (now.SecondsSince(raid.date) > HoursToAvenge * 3600) continue;
    raid.isAvenged = true;
    break;
  }
  OnChange.Raise();
}

}  // namespace game
