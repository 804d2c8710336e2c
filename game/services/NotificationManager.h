#pragma once
#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/services/NotificationConfig.h"

namespace game {

// Schedules the notifications that remind a player of the game, again each time the game goes to the background. Lives
// as long as the program.
class NotificationManager : public SingletonMB<NotificationManager> {
 public:
  NotificationManagerConfig config;

  Routine Initialize();          // asks the system for permission; call during the preload
  void RegisterNotifications();  // replaces all earlier notifications; does nothing before Initialize
  void CancelAllNotifications();
  int ScheduleNotification(const NotificationConfig& config);  // returns the id of the notification

 protected:
  void OnCreated() override;
  void OnPause(bool paused) override;

 private:
  bool StartPlatform();
  int ScheduleRetentionNotification(const std::vector<NotificationConfig>& reminders);  // schedules one of them

  bool initialized_ = false;
};

}  // namespace game
