#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "base/Time.h"

namespace game {

// How often rivals raid the player and what they take, and what his own steals bring. From "tables/raids.json".
class RaidData {
 public:
  static RaidData& Current();  // RaidDataAdaptor has chosen it

  std::string name;
  std::vector<std::string> Diorama;  // this and the next one are for those who write tables; no raid asks for them
  float Shield = 0;
  float RaidInterval = 0;  // hours; within each there may be one attack and one steal
  float AttackChance = 0, StealChance = 0;
  float RepairBuildingPercentageCost = 0;              // of the price of the damaged levels
  int RaidPerSessionCap = 4, StealPerSessionCap = 4;   // after so many in a row, the rivals rest
  int HourCooldown = 8;                                // for so long, whatever the table says
  float MinStealAmount = 0.1f, MaxStealAmount = 0.9f;  // shares of the player's cash
  float CashLowChance = 0.4f, CashMidChance = 0.3f, CashHighChance = 0.2f, BombChance = 0.1f;  // of a safe
  float CashLowAmount = 0.125f, CashMidAmount = 0.2f, CashHighAmount = 0.333f;  // shares of the rival's cash

  // When they came within the last `minutes`, the earliest first. Two days count at most, or one longer interval. A new
  // draw at each call.
  std::vector<base::Date> GetReceivedRaidsCount(double minutes, float chance, int cap) const;
  int GetRepairCost(int segmentLevel, int segmentDamage, const std::vector<int>& segmentCosts) const;
  bool IsAtLEastOnePossibleRaid(double minutes) const { return minutes >= RaidInterval * 60; }

  static const base::Record& Fields();

 private:
  static constexpr double LongestAbsence = 48;  // hours that count
};

}  // namespace game
