#include "game/island/fights/PanelTimelineController.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <utility>

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollArea.h"
#include "game/island/SystemEventHandler.h"
#include "game/island/fights/BotProfiles.h"
#include "game/island/fights/TimelineEntry.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/texts/Formatter.h"
#include "game/parts/texts/LocalizationManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

namespace {
using Type = TimelineRaidData::RaidType;
constexpr int mostEntries = 25;
constexpr double hour = 3600, timeForRevenge = 48 * hour;

// The latest first. Of raids at the same moment, the last recorded comes first.
std::vector<TimelineRaidData> LatestRaids() {
  std::multimap<Date, TimelineRaidData> byDate;
  for (const TimelineRaidData& raid : PlayerInfo::Instance().timelineRaidInfo.timeLineRaidData) {
    byDate.emplace(raid.date, raid);
  }
  std::vector<TimelineRaidData> latest;
  for (const auto& [date, raid] : byDate | std::views::reverse | std::views::take(mostEntries)) latest.push_back(raid);
  return latest;
}

std::string Describe(const TimelineRaidData& raid) {
  if (raid.raidType == Type::RECEIVED) return LocalizationManager::GetString("RAID_ATTACKED");
  if (raid.raidType == Type::RECEIVED_BLOCKED) return LocalizationManager::GetString("RAID_SHIELD_HELD");
  return Format("{}\n{}<sprite name=\"iconCash\">", LocalizationManager::GetString("RAID_STOLEN"),
                Formatter::FormatNumber(raid.amount));
}

bool CanRevenge(const TimelineRaidData& raid) {
  return raid.raidType != Type::STEAL_RECEIVED && !raid.isAvenged && PlayerInfo::Instance().IsRevengeAvailable() &&
         raid.date.AddSeconds(timeForRevenge) > Date::UtcNow();
}
}  // namespace

void PanelTimelineController::OnCreated() {
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this, &PanelTimelineController::OfferRevenge);
}

void PanelTimelineController::OnEnabled() { ShowTimeLineEntries(); }
// Shows new raids. Called also for the visible panel, when another raid arrives.
void PanelTimelineController::Init(const std::vector<std::string>&) {
  const PlayerInfo& player = PlayerInfo::Instance();
  const auto isUnseen = [&](const TimelineRaidData& raid) { return raid.date > player.lastOpenedTimeline; };
  if (std::ranges::any_of(player.timelineRaidInfo.timeLineRaidData, isUnseen)) ShowTimeLineEntries();
}
void PanelTimelineController::OnDisabled() {
  Clear();
  Send("CORE", "PAUSE", "false");  // the ball was paused if new raids opened the panel
}

void PanelTimelineController::Clear() {
  for (const Ref<GameObject>& entry : timelineEntries_) {
    if (entry) entry->Destroy();
  }
  timelineEntries_.clear();
}

void PanelTimelineController::ShowTimeLineEntries() {
  Clear();
  PlayerInfo::Instance().TryResetRevengeRVTime();
  GSEvents::Tower().TriggerEvent("SYSTEM", "CHECK_REMOTE_CONFIG", "REVENGE_RV_ENABLED");
  const std::vector<TimelineRaidData> raids = LatestRaids();
  emptyLog->SetActive(raids.empty());
  for (const TimelineRaidData& raid : raids) {
    const Type type = raid.raidType;
    if (type == Type::RECEIVED || type == Type::RECEIVED_BLOCKED || type == Type::STEAL_RECEIVED) AddEntry(raid);
  }
  scrollviewContent->SetLength(std::max(RowHeight() * static_cast<float>(raids.size()), 200.0f));
  scrollviewContent->SetOffset(0);
  if (isDuringRv_) OfferRevenge(false);
  PlayerInfo::Instance().UpdateLastTimelineOpen();
}

// Enables the buttons while a video is loaded.
void PanelTimelineController::OfferRevenge(bool hasVideo) {
  for (const Ref<GameObject>& entry : timelineEntries_) {
    if (entry) entry->Get<TimelineEntry>()->revengeButton->SetInteractable(hasVideo && !isDuringRv_);
  }
}

// Includes the gap between rows.
float PanelTimelineController::RowHeight() const {
  return timelineEntryPrefab.Prototype().Get<Rect>()->GetLayout().size.y * 1.1f;
}

void PanelTimelineController::AddEntry(const TimelineRaidData& raid) {
  const BotProfiles::Profile* const rival = BotProfiles::Instance().GetProfile(raid.attackerID);
  GameObject& object = timelineEntryPrefab.Copy(scrollviewContent->Content().Place());
  object.Get<Rect>()->SetPosition({0, -RowHeight() * static_cast<float>(timelineEntries_.size())});
  const Ref<TimelineEntry> entry = object.Get<TimelineEntry>();
  entry->SetData({.picture = rival ? rival->Picture : defaultProfilePicture,
                  .title = raid.attackerID,
                  .description = Describe(raid),
                  .timeElapsed = DateToTime(raid.date),
                  .type = raid.raidType,
                  .isNew = PlayerInfo::Instance().lastOpenedTimeline < raid.date,
                  .canRevenge = CanRevenge(raid) && (waitsForVideo || sdk::MorvikTevla::IsRewardedVideoAvailable()),
                  .isAvenged = raid.isAvenged});
  entry->OnRevengeClick.Add(this, &PanelTimelineController::OnRevengeClick);
  timelineEntries_.emplace_back(object);
}

std::string PanelTimelineController::DateToTime(Date date) {
  const int hours = static_cast<int>(std::max(Date::UtcNow().SecondsSince(date), 0.0) / hour);
  return hours < 24 ? LocalizationManager::GetString("HOURS_AGO", Format("{}", hours))
                    : LocalizationManager::GetString("DAYS_AGO", Format("{}", hours / 24));
}

void PanelTimelineController::OnRevengeClick(const std::string& attackerID) {
  if (std::exchange(isDuringRv_, true)) return;
  SystemEventHandler::PlayRVAD("AttackRevenge", [self = Ref<PanelTimelineController>(this), attackerID](bool watched) {
    if (watched) GSEvents::Tower().TriggerEvent("CORE", "REVENGE", attackerID);
    if (!self) return;
    self->isDuringRv_ = false;
    self->OfferRevenge(sdk::MorvikTevla::IsRewardedVideoAvailable());  // the player may try again
  });
}

}  // namespace game
