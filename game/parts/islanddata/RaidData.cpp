#include "game/parts/islanddata/RaidData.h"

#include <algorithm>
#include <cmath>

#include "base/Random.h"
#include "game/common/Game.h"
#include "game/parts/islanddata/RaidDataAdaptor.h"

namespace game {

RECORD_FIELDS(RaidData, name, Diorama, Shield, RaidInterval, AttackChance, StealChance, RepairBuildingPercentageCost,
              RaidPerSessionCap, StealPerSessionCap, MinStealAmount, MaxStealAmount, CashLowChance, CashMidChance,
              CashHighChance, BombChance, CashLowAmount, CashMidAmount, CashHighAmount)

RaidData& RaidData::Current() { return *RaidDataAdaptor::Instance().raidData; }

std::vector<Date> RaidData::GetReceivedRaidsCount(double minutes, float chance, int cap) const {
  std::vector<Date> raids;
  const double interval = static_cast<double>(RaidInterval) * 60;
  if (interval <= 0 || minutes <= 0) return raids;
  minutes = std::min(minutes, std::max(LongestAbsence * 60, interval));  // limits the damage after a long absence
  Date time = Date::UtcNow().AddSeconds(-minutes * 60);
  const auto pass = [&](double passed) {
    time = time.AddSeconds(passed * 60);
    minutes -= passed;
  };
  for (int inARow = 0; minutes > 0;) {
    if (inARow >= cap) {
      pass(HourCooldown * 60);
      inARow = 0;
    }
    if (minutes < interval) break;
    pass(interval);
    if (Random::Shared().Real() >= static_cast<double>(chance)) continue;
    raids.push_back(time);
    ++inARow;
  }
  return raids;
}

int RaidData::GetRepairCost(int segmentLevel, int segmentDamage, const std::vector<int>& segmentCosts) const {
  const int end = std::min(segmentLevel, static_cast<int>(segmentCosts.size()));
  float sum = 0;
  for (int level = std::max(0, segmentLevel - segmentDamage); level < end; ++level) {
    sum += static_cast<float>(segmentCosts[static_cast<std::size_t>(level)]);
  }
  return static_cast<int>(std::floor(sum * RepairBuildingPercentageCost));
}

}  // namespace game
