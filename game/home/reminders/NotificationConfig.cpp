#include "game/home/reminders/NotificationConfig.h"

#include "base/Text.h"

namespace game {
using base::Date;

ENUM_NAMES(NotificationTriggerType, ExactDate, Repeat, Annual, TimeOffset, Daily)
RECORD_FIELDS(TimeInfo, years, months, days, hours, minutes, seconds)
RECORD_FIELDS(NotificationTimeTrigger, type, time, hour)
RECORD_FIELDS(NotificationConfig, showInForeground, timeTrigger, badge, title, text, additionalData, isGroupSummary,
              group, id)
RECORD_FIELDS(NotificationManagerConfig, cancelScheduledNotificationsOnStartAndroid,
              cancelScheduledNotificationsOnStartiOS, androidChannelID, androidChannelName, androidChannelDescription,
              retentionNotifications, eventNotifications)

Date TimeInfo::ToDateTime() const {
  return Date::Parse(base::Format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", years, months, days, hours, minutes, seconds));
}

Date TimeInfo::AddToDateTime(Date moment) const {
  return moment.AddMonths(years * 12)
      .AddMonths(months)
      .AddSeconds(((days * 24.0 + hours) * 60 + minutes) * 60 + seconds);
}

engine::Notifications::Notification NotificationConfig::ToNativeNotification() const {
  return {.id = id,
          .title = title,
          .text = text,
          .data = additionalData,
          .group = group,
          .badge = badge,
          .isGroupSummary = isGroupSummary,
          .showInForeground = showInForeground,
          .moment = {}};
}

double TimeInfo::ToTimeSpan() const {
  const Date now = Date::Now();
  return AddToDateTime(now).SecondsSince(now);
}

}  // namespace game
