#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "base/Time.h"
#include "engine/platform/Notifications.h"

namespace game {

// A duration, or a date.
struct TimeInfo {
  int years = 0, months = 0, days = 0, hours = 0, minutes = 0, seconds = 0;

  base::Date ToDateTime() const;                      // the date with these numbers
  base::Date AddToDateTime(base::Date moment) const;  // `moment` plus this duration
  base::Date ToDateNowWithOffset() const { return AddToDateTime(base::Date::Now()); }
  double ToTimeSpan() const;  // returns the duration in seconds, if it begins now
  static const base::Record& Fields();
};

enum class NotificationTriggerType {
  ExactDate = 0,
  Repeat = 1,  // repeats at this interval
  Annual = 2,
  TimeOffset = 3,  // once after this time
  Daily = 4,
};
const base::EnumNames& NamesOf(NotificationTriggerType);

struct NotificationTimeTrigger {
  NotificationTriggerType type = NotificationTriggerType::ExactDate;
  TimeInfo time;
  // With TimeOffset: the hour of the day at which the notification comes. Empty: the hour at which it is scheduled.
  std::optional<int> hour = {};
  static const base::Record& Fields();
};

// A notification that reminds a player of the game.
struct NotificationConfig {
  bool showInForeground = false;
  NotificationTimeTrigger timeTrigger;
  int badge = 0;
  std::string title, text;
  std::string additionalData;
  bool isGroupSummary = false;
  // When to schedule the notification. A text that is not in this list means always.
  // "season": at the time of the notification, a season runs that the player has not seen, and the player does not own
  // its ball.
  // "season end": the player has found a part of a season's words, and this season still runs at that time.
  // "keys": the player has reached the levels that contain keys for the chest room.
  // "letters": the player has letters of an unfinished word.
  // "energy": the energy of the second mode is not full now.
  // "league chest": a chest waits to be opened.
  std::string group;
  int id = 0;

  engine::Notifications::Notification ToNativeNotification() const;  // does not set the time
  static const base::Record& Fields();
};

struct NotificationManagerConfig {
  bool cancelScheduledNotificationsOnStartAndroid = true;
  bool cancelScheduledNotificationsOnStartiOS = true;
  std::string androidChannelID = "default";
  std::string androidChannelName = "Notifications";
  std::string androidChannelDescription = "Main notifications";
  // One of them is scheduled, for a time after some days without play.
  std::vector<NotificationConfig> retentionNotifications;
  std::vector<NotificationConfig> eventNotifications;  // all that `group` allows are scheduled
  static const base::Record& Fields();
};

}  // namespace game
