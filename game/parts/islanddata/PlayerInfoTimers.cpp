// The part of PlayerInfo that depends on the time: energy, bets, delays of videos, and what follows from a wrong clock.
#include <algorithm>

#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/texts/Formatter.h"

namespace game {
static constexpr double halfADay = 12 * 3600;

// Corrects stored times that are too late because the device's clock was wrong. Otherwise the player would have to wait
// for too long.
void PlayerInfo::MendTimes() {
  if (!Date::IsKnown()) return;
  const Date now = Date::UtcNow();
  for (Date* start : {&lastEnergyUpdate, &lastShopRVUpdate}) *start = start->AsStartOfWait(now);
  for (Date* past : {&lastRaidCheckTimer, &lastOpenedTimeline}) *past = std::min(*past, now);
  for (Date* due : {&lastAttackRVUpdate, &lastStealRVUpdate, &lastRevengeRVUpdate}) {
    *due = due->AddSeconds(-halfADay).AsStartOfWait(now).AddSeconds(halfADay);
  }
}

// Gives back what rivals have taken at a time that has not come yet: the device's clock was ahead.
void PlayerInfo::UndoEarlyRaids() {
  constexpr double slack = 3600;  // smaller corrections of a clock are usual
  if (!Date::IsKnown()) return;
  const Date now = Date::UtcNow();
  std::erase_if(timelineRaidInfo.timeLineRaidData, [&](const TimelineRaidData& raid) {
    if (raid.date <= now.AddSeconds(slack)) return false;
    using enum TimelineRaidData::RaidType;
    if (raid.raidType == STEAL_RECEIVED) cashResource.Add(raid.amount);
    if (raid.raidType == RECEIVED_BLOCKED && shieldResource.amount < MostShields) shieldResource.Add(1);
    std::vector<DamageBuildingData>& hits = damageBuildingPlayerInfo.dioramaDamage;
    const auto hit = std::ranges::find(hits, raid.attackerID, &DamageBuildingData::attackerID);
    if (raid.raidType == RECEIVED && hit != hits.end()) hits.erase(hit);
    return true;
  });
  for (TimelineRaidData& raid : timelineRaidInfo.timeLineRaidData) raid.date = std::min(raid.date, now);
}

// ---- energy ----

// Returns the amount including all energy that is due, but does not store it. The wait for the next energy counts from
// the moment when the last one was due.
int PlayerInfo::UpdateCurrentEnergy() {
  MendTimes();
  const int amount = energyResource.amount;
  if (amount >= energyMax) return amount;
  const double elapsed = Date::UtcNow().SecondsSince(lastEnergyUpdate);
  const std::int64_t period = std::int64_t{energyTime} * 60;
  const std::int64_t periods = period > 0 ? static_cast<std::int64_t>(elapsed) / period : 0;
  const std::int64_t gained = periods * energyFillAmount;
  if (gained < 1) return amount;
  lastEnergyUpdate = lastEnergyUpdate.AddSeconds(static_cast<double>(periods * period));
  return static_cast<int>(std::clamp<std::int64_t>(amount + gained, 0, energyMax));
}

void PlayerInfo::AddDueEnergy() {
  const int due = UpdateCurrentEnergy() - energyResource.amount;
  if (due == 0) return;
  energyResource.Add(due);
  energyResource.UpdateVisibleAmount(due);
}

bool PlayerInfo::ConsumeEnergy(int amount) {
  if (IsUnlimitedEnergy) return true;
  AddDueEnergy();
  if (energyResource.amount < amount) return false;
  const bool wasFull = energyResource.amount >= energyMax;
  if (wasFull && energyResource.amount - amount < energyMax) lastEnergyUpdate = Date::UtcNow();
  energyResource.Add(-amount);
  energyResource.UpdateVisibleAmount(-amount);
  betMultiplier.UpdateMultiplier(energyResource.amount);
  return true;
}

std::string PlayerInfo::GetRemainingTime() {
  AddDueEnergy();
  if (IsUnlimitedEnergy || energyResource.amount >= energyMax) return Formatter::FormatTime(0);
  const auto passed = static_cast<std::int64_t>(std::max(Date::UtcNow().SecondsSince(lastEnergyUpdate), 0.0));
  return Formatter::FormatTime(static_cast<double>(energyTime * 60 - passed));
}

void PlayerInfo::SetNextBetMultiplier() {
  betMultiplier.SetNextMultiplier(energyResource.amount);
  SaveData(false);
}

// ---- videos ----

bool PlayerInfo::IsAttackRVAvailable() const { return IsAttackRV && Date::UtcNow() >= lastAttackRVUpdate; }
void PlayerInfo::SetAttackRVSeen() {
  lastAttackRVUpdate = Date::UtcNow().AddSeconds(halfADay);
  SaveData(false);
}
bool PlayerInfo::IsStealRVAvailable() const { return IsStealRV && Date::UtcNow() >= lastStealRVUpdate; }
void PlayerInfo::SetStealRVSeen() {
  lastStealRVUpdate = Date::UtcNow().AddSeconds(halfADay);
  SaveData(false);
}

void PlayerInfo::TryResetRevengeRVTime() {
  if (lastRevengeRVUpdate > Date::UtcNow()) return;
  revengeRVCount = 0;
  lastRevengeRVUpdate = Date::UtcNow().AddSeconds(halfADay);
  SaveData(false);
}
void PlayerInfo::SetRevengeComplete(const std::string& avengeAttackerID) {
  if (revengeRVCount == 0) lastRevengeRVUpdate = Date::UtcNow().AddSeconds(halfADay);
  timelineRaidInfo.UpdateAvengeSuccesful(avengeAttackerID);
  ++revengeRVCount;
  SaveData(false);
}

}  // namespace game
