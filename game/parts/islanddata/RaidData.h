#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "base/Time.h"

namespace game {

// Frequency and results of rivals' raids, and results of the player's steals. From "tables/island/raids.json".
class RaidData {
 public:
  static RaidData& Current();  // selected by RaidDataAdaptor

  std::string name;
  std::vector<std::string> Diorama;  // like Shield, for authors of the table; the game ignores both
  float Shield = 0;
  float RaidInterval = 0;  // hours; each interval can have one attack and one steal
  float AttackChance = 0, StealChance = 0;
  float RepairBuildingPercentageCost = 0;              // fraction of the price of the damaged levels
  int RaidPerSessionCap = 4, StealPerSessionCap = 4;   // largest number of attacks, and of steals, before a pause
  int HourCooldown = 8;                                // hours of the pause; a table cannot change it
  float MinStealAmount = 0.1f, MaxStealAmount = 0.9f;  // fractions of the player's cash
  float CashLowChance = 0.4f, CashMidChance = 0.3f, CashHighChance = 0.2f, BombChance = 0.1f;  // probabilities
  float CashLowAmount = 0.125f, CashMidAmount = 0.2f, CashHighAmount = 0.333f;  // fractions of a steal's full reward

  // Draws the times of raids within the last `minutes`, the earliest first. Considers at most two days, or one interval
  // if that is longer. Each call draws again.
  std::vector<base::Date> GetReceivedRaidsCount(double minutes, float chance, int cap) const;
  int GetRepairCost(int segmentLevel, int segmentDamage, const std::vector<int>& segmentCosts) const;
  bool IsAtLEastOnePossibleRaid(double minutes) const { return minutes >= RaidInterval * 60; }

  static const base::Record& Fields();

 private:
  static constexpr double LongestAbsence = 48;  // in hours
};

}  // namespace game
