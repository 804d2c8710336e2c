#pragma once
#include <string>
#include <vector>

#include "base/Time.h"

namespace engine {

// Notifications that the system shows for the game, even while it does not run. Main thread only.
class Notifications {
 public:
  struct Notification {
    int id = 0;
    std::string title, text, data, group;
    int badge = 0;
    bool isGroupSummary = false;
    bool showInForeground = false;
    base::Date moment;       // local time
    double repeatAfter = 0;  // seconds; 0: shown once
  };

  // Creates the channel under which the phone's settings list the game's notifications, and asks the player for
  // permission. Throws if the system has no notifications.
  static void Initialize(const std::string& channel, const std::string& name, const std::string& description);
  // Requested: the phone's question is open. If the player closes it without an answer, this is Denied.
  enum class Permission { Requested, Allowed, Denied };
  static Permission CurrentPermission();
  static void Pretend(Permission permission);  // for driven runs and tests

  // Replaces an earlier notification with the same id. The game also passes moments that are over, since it schedules
  // fixed dates again at every pause: a phone must not show these.
  static void Schedule(const Notification& notification);
  static void Cancel(int id);
  static void CancelAll();  // includes those already shown

  static const std::vector<Notification>& Scheduled();
};

}  // namespace engine
