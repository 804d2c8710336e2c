#include "game/island/fights/RaidController.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Random.h"
#include "base/Text.h"
#include "game/common/helpers/Collections.h"
#include "game/island/fights/BotProfiles.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/RaidData.h"
#include "game/parts/texts/Formatter.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {
using Type = TimelineRaidData::RaidType;

static constexpr const char* CashIcon = "iconCash";

static std::vector<int> DamageableBuildings(const PlayerInfo& player) {
  std::vector<int> buildings;
  for (int i = 0; i < std::ssize(player.currentTowerSegmentLevels); ++i) {
    const int level = player.currentTowerSegmentLevels[static_cast<std::size_t>(i)];
    const int damage = player.damageBuildingPlayerInfo.GetBuildingDamage(player.currentTowerLevel, i);
    if (level - damage > 0) buildings.push_back(i);
  }
  return buildings;
}

void RaidController::CheckRaid(bool isTimelineOpen) {
  PlayerInfo& player = PlayerInfo::Instance();
  if (player.IsAutoPlayRequested) return;
  const RaidData& raids = RaidData::Current();
  const Date now = Date::UtcNow();
  const double minutes = now.SecondsSince(player.lastRaidCheckTimer) / 60;
  std::vector<Date> attacks = raids.GetReceivedRaidsCount(minutes, raids.AttackChance, raids.RaidPerSessionCap);
  std::vector<Date> steals = raids.GetReceivedRaidsCount(minutes, raids.StealChance, raids.StealPerSessionCap);
  const auto force = [now](bool& isForced, std::vector<Date>& times) {
    if (!isForced || !times.empty()) return;
    times.push_back(now.AddSeconds(-20));
    isForced = false;
  };
  force(forceNextRaid_, attacks);
  force(forceNextSteal_, steals);
  // Dates new raids after the player's last look at the timeline, so that they are shown as new.
  for (std::vector<Date>* times : {&attacks, &steals}) {
    for (Date& time : *times) time = std::max(time, player.lastOpenedTimeline.AddSeconds(0.001));
  }
  if (!attacks.empty() || !steals.empty()) player.UpdateRaidCheckTimer();

  const std::string attack = TryAttack(attacks), steal = TrySteal(steals);
  GSEvents& events = GSEvents::Tower();
  events.TriggerEvent("UI", "SET_DATA_TO", "PanelBase|RAIDED");
  const std::string& notice = steal.empty() ? attack : steal;
  if (notice.empty()) return;
  const bool isFirst = !std::exchange(*_isFirstLaunchTriggerTimeline, true);
  if (!isFirst && !isTimelineOpen) return events.TriggerEvent("UI", "SET_DATA_TO", notice);
  events.TriggerEvent("UI", "OPEN", "PanelTimeline");
  events.TriggerEvent("CORE", "PAUSE", "true");
}

std::string RaidController::TryAttack(const std::vector<Date>& times) {
  PlayerInfo& player = PlayerInfo::Instance();
  std::string notice;
  for (const Date time : times) {
    const std::vector<int> buildings = DamageableBuildings(player);
    if (buildings.empty() || player.attackTutorial != "DONE") continue;
    const std::string& name = BotProfiles::Instance().GetRandomProfile().Username;
    const int building = GetRandom(buildings);
    const bool isShielded = player.ConsumeOneShield();
    if (!isShielded) player.DamageBuilding(player.currentTowerLevel, name, building);
    player.SaveRaid(name, isShielded ? Type::RECEIVED_BLOCKED : Type::RECEIVED, time, 0);
    Analytics::ReceivedAttack(building, isShielded);
    const std::string text = Format(LocalizationManager::GetString(isShielded ? "RAID_BLOCKED" : "RAID_DAMAGED"), name);
    const std::string title = LocalizationManager::GetString(isShielded ? "SHIELD" : "RAID");
    notice = Format("PanelMenu|{}|{}|{}|{}", isShielded ? "SHIELDED" : "DAMAGED", name, title, text);
  }
  return notice;
}

std::string RaidController::TrySteal(const std::vector<Date>& times) {
  PlayerInfo& player = PlayerInfo::Instance();
  const RaidData& raids = RaidData::Current();
  if (Economy::Current().DistributionOf(player.currentTowerLevel).steal <= 0) return "";
  std::string notice;
  const int before = player.cashResource.amount;
  for (const Date time : times) {
    const int cash = player.cashResource.amount;
    if (cash <= 1 || player.attackTutorial != "DONE") continue;
    const auto share = [cash](float part) { return static_cast<int>(std::floor(part * static_cast<float>(cash))); };
    const int least = share(raids.MinStealAmount), end = share(raids.MaxStealAmount);
    const int amount = end > least ? Random::Shared().Between(least, end) : least;
    if (amount <= 0) continue;
    const std::string& name = BotProfiles::Instance().GetRandomProfile().Username;
    player.cashResource.Add(-amount);
    player.SaveRaid(name, Type::STEAL_RECEIVED, time, amount);
    Analytics::ReceivedSteal(amount);
    const std::string text = Format("{}\n{}<sprite name=\"{}\">", LocalizationManager::GetString("RAID_STOLE"),
                                    Formatter::FormatNumber(amount), CashIcon);
    notice = Format("PanelMenu|STOLEN|{}|{}|{}", name, name, text);
  }
  // Changes the displayed cash only by the stolen amount: other cash may still fly to the counter.
  if (!notice.empty()) player.cashResource.UpdateVisibleAmount(player.cashResource.amount - before);
  return notice;
}

}  // namespace game
