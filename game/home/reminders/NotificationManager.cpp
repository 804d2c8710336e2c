#include "game/home/reminders/NotificationManager.h"

#include <sstream>
#include <stdexcept>
#include <utility>

#include "base/Log.h"
#include "base/ParseNumber.h"
#include "engine/platform/Notifications.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/Config.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/VTL_SeasonalSkinEvents.h"
#include "game/common/helpers/Collections.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/run/chestroom/ChestRoomAdapter.h"
#include "game/run/lettersandwords/LetterCollectionController.h"
#include "game/run/lettersandwords/SeasonalWordHunt.h"
#include "sdk/analytics/AnalyticsSessionManager.h"

namespace game {

static constexpr const char* storedIds = "NotificationManager.notificationIDs";

void NotificationManager::OnCreated() {
  if (Instance() == Ref<NotificationManager>(this)) Object().KeepBetweenScenes();
}

Routine NotificationManager::Initialize() {
  if (!FeatureManager::Config().Notifications) {
    LogInfo("NotificationManager::Initialize notifications disabled, skipping initialization.");
    co_return;
  }
  if (initialized_) co_return;
  const int sessions = sdk::AnalyticsSessionManager::Instance().SessionInfo().count;
  if (sessions < Config<NotificationsConfig>().StartShowingFromSessionNumber) {
    LogInfo("NotificationManager::Initialize notifications disabled, not enough sessions.");
    co_return;
  }
  if (!StartPlatform()) co_return;
  initialized_ = true;
  co_await Until([] { return Notifications::CurrentPermission() != Notifications::Permission::Requested; });
  const bool allowed = Notifications::CurrentPermission() == Notifications::Permission::Allowed;
  LogInfo("NotificationManager::Initialize Permission result: {}", allowed ? "Allowed" : "Denied");
}

bool NotificationManager::StartPlatform() {
  try {
    Notifications::Initialize(config.androidChannelID, config.androidChannelName, config.androidChannelDescription);
    return true;
  } catch (...) {
    LogException("NotificationManager");
    return false;
  }
}

void NotificationManager::OnPause(bool paused) {
  if (paused) RegisterNotifications();
}

// Returns the next moment with this date of the year, or with this time of the day.
static Date NextAnnual(const TimeInfo& time) {
  const Date now = Date::Now();
  TimeInfo date = time;
  date.years = now.Year();
  const Date moment = date.ToDateTime();
  return moment < now ? moment.AddMonths(12) : moment;
}
static Date NextDaily(const TimeInfo& time) {
  const Date now = Date::Now();
  const Date moment = now.Midnight().AddSeconds((time.hours * 60.0 + time.minutes) * 60 + time.seconds);
  return moment < now ? moment.AddSeconds(86400) : moment;
}
static Date OnceAfter(const NotificationTimeTrigger& trigger) {
  const Date moment = trigger.time.ToDateNowWithOffset();
  return trigger.hour ? moment.Midnight().AddSeconds(*trigger.hour * 3600.0) : moment;
}

static Date FirstMoment(const NotificationTimeTrigger& trigger) {
  switch (trigger.type) {
    case NotificationTriggerType::ExactDate:
      return trigger.time.ToDateTime();
    case NotificationTriggerType::Repeat:
      return trigger.time.ToDateNowWithOffset();
    case NotificationTriggerType::TimeOffset:
      return OnceAfter(trigger);
    case NotificationTriggerType::Annual:
      return NextAnnual(trigger.time);
    case NotificationTriggerType::Daily:
      return NextDaily(trigger.time);
  }
  throw std::invalid_argument("a notification has an unknown trigger");
}

// Returns the key of the season that runs at the time of the notification, or an empty text if the player has none
// then. The calendar may have changed since the notification was written, and not every player has seasons.
static std::string SeasonAt(const NotificationConfig& notification) {
  const VTL_SeasonalSkinEvents& calendar = Config<VTL_SeasonalSkinEvents>();
  const Date moment = FirstMoment(notification.timeTrigger);
  const VortelEventType season = calendar.GetActiveEvent(moment);
  const bool isForPlayer = season != VortelEventType::Unknown && SeasonalWordHunt::IsForPlayer();
  return isForPlayer ? calendar.GetEventKey(season, moment) : "";
}

// True if the player owns the ball that the season of the notification promises.
static bool IsSeasonBallOwned(const NotificationConfig& notification) {
  const VortelEventType season = Config<VTL_SeasonalSkinEvents>().GetActiveEvent(FirstMoment(notification.timeTrigger));
  const SeasonalWordHuntData::EventEntry* const hunt = SeasonalWordHunt::Data().Get(season);
  return hunt && SeasonalWordHunt::IsSkinOwned(hunt->skinId);
}

// True if the player has not yet seen the season of the notification, and can win its ball.
static bool IsSeasonNews(const NotificationConfig& notification) {
  const std::string season = SeasonAt(notification);
  const std::string known = SeasonalWordHunt::Seen() ? Preferences::GetText(SeasonalWordHunt::KeyEventKey) : "";
  return !season.empty() && season != known && !IsSeasonBallOwned(notification);
}

// True if the player has found a part of the words in the season of the notification, but not all of them.
static bool IsSeasonBegun(const NotificationConfig& notification) {
  const auto word = SeasonalWordHunt::TryGetCurrentWord();
  const bool hasFinds = word && (word->index > 0 || SeasonalWordHunt::CollectedLetters() > 0);
  return hasFinds && word->eventKey == SeasonAt(notification);
}

// False if a season begins or ends before the notification comes: the player then spells another word.
static bool IsWordStillCurrent(const NotificationConfig& notification) {
  const auto word = SeasonalWordHunt::TryGetCurrentWord();
  return SeasonAt(notification) == (word ? word->eventKey : "");
}

static bool IsEnergyMissing() {
  PlayerInfo& player = PlayerInfo::Instance();
  player.AddDueEnergy();  // the player may not have opened the second mode for days
  const bool knowsMode = Preferences::GetInt(PlayerPrefsKeys::MASTER_POPUP_SHOWED) == 1;
  return Config<VortelMasterConfig>().IsMasterEnabled && knowsMode && player.energyResource.amount < player.energyMax;
}

// True if what the notification mentions exists for this player.
static bool IsForPlayer(const NotificationConfig& notification) {
  const std::string& group = notification.group;
  if (group == "season") return IsSeasonNews(notification);
  if (group == "season end") return IsSeasonBegun(notification);
  if (group == "keys") return ChestRoomAdapter::IsForPlayer();
  if (group == "letters") return LetterCollectionController::IsOneLetterMissing() && IsWordStillCurrent(notification);
  if (group == "energy") return IsEnergyMissing();
  if (group == "league chest") return LeaguesManager::IsChestWaiting();
  return true;
}

void NotificationManager::RegisterNotifications() {
  if (!initialized_) return;
  if (config.cancelScheduledNotificationsOnStartAndroid) CancelAllNotifications();
  const NotificationsConfig& wanted = Config<NotificationsConfig>();
  std::string ids;
  const auto add = [&ids](int id) { ids += (ids.empty() ? "" : ",") + std::to_string(id); };
  std::vector<NotificationConfig> reminders = config.retentionNotifications;
  for (NotificationConfig& reminder : reminders) {
    reminder.timeTrigger.time = {.days = wanted.RetentionNotificationsInactivityDuration};
    reminder.timeTrigger.type = wanted.RetentionNotificationsRepeatEnabled ? NotificationTriggerType::Repeat
                                                                           : NotificationTriggerType::TimeOffset;
  }
  std::erase_if(reminders, [](const NotificationConfig& reminder) { return !IsForPlayer(reminder); });
  if (wanted.RetentionNotificationsEnabled && !reminders.empty()) add(ScheduleNotification(GetRandomValue(reminders)));
  if (wanted.EventNotificationsEnabled) {
    for (const NotificationConfig& notification : config.eventNotifications) {
      try {
        if (IsForPlayer(notification)) add(ScheduleNotification(notification));
      } catch (...) {  // for example 29 February, which not every year has
        LogException(Format("NotificationManager: cannot schedule notification {}", notification.id));
      }
    }
  }
  Preferences::Set(storedIds, ids);
}

void NotificationManager::CancelAllNotifications() {
  LogInfo("NotificationManager::CancelAllNotifications");
  std::istringstream ids(Preferences::GetText(storedIds));
  for (std::string part; std::getline(ids, part, ',');) {
    if (const auto id = base::ParseWhole(part); id && std::in_range<int>(*id)) {
      LogInfo("NotificationManager::CancelAllNotifications canceling notification {}", *id);
      Notifications::Cancel(static_cast<int>(*id));
    } else {
      LogInfo("NotificationManager::CancelAllNotifications failed to parse notification id {}", part);
    }
  }
  Notifications::CancelAll();
}

int NotificationManager::ScheduleNotification(const NotificationConfig& notification) {
  const bool repeats = notification.timeTrigger.type == NotificationTriggerType::Repeat;
  Notifications::Notification native = notification.ToNativeNotification();
  native.moment = FirstMoment(notification.timeTrigger);
  if (repeats) native.repeatAfter = notification.timeTrigger.time.ToTimeSpan();
  Notifications::Schedule(native);
  LogInfo("NotificationManager::ScheduleNotification id={} {} type={}", notification.id, notification.title,
          NameOf(notification.timeTrigger.type));
  return notification.id;
}

}  // namespace game
