#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/home/reminders/NotificationConfig.h"

namespace game {

// Schedules the notifications that remind a player of the game, each time the game goes to the background. Lives as
// long as the program.
class NotificationManager : public SingletonMB<NotificationManager> {
 public:
  NotificationManagerConfig config;

  // Asks the player for permission, and logs the answer, which may never come: the game must not wait for the end of
  // this routine. Does nothing in the player's first sessions, or if the configuration switches notifications off.
  // Start it during the preload.
  Routine Initialize();
  void RegisterNotifications();  // replaces all earlier notifications; does nothing if Initialize did nothing
  void CancelAllNotifications();
  int ScheduleNotification(const NotificationConfig& config);  // returns `config.id`

 protected:
  void OnCreated() override;
  void OnPause(bool paused) override;

 private:
  bool StartPlatform();

  bool initialized_ = false;
};

}  // namespace game
