#pragma once
#include <string>
#include <vector>

#include "base/Time.h"

namespace engine {

// Notifications that the system shows for the game, also while it does not run. Main thread only.
class Notifications {
 public:
  struct Notification {
    int id = 0;
    std::string title, text, data, group;
    int badge = 0;
    bool isGroupSummary = false;
    bool showInForeground = false;
    base::Date moment;       // local time
    double repeatAfter = 0;  // seconds; 0: once
  };

  // Tells the system under which heading the player finds them, and asks for permission. Throws when the system has no
  // notifications.
  static void Initialize(const std::string& channel, const std::string& name, const std::string& description);
  enum class Permission { Requested, Allowed, Denied };
  static Permission CurrentPermission();

  // In place of an earlier one with this id. One whose moment has passed is not shown: fixed dates are scheduled with
  // every pause, for ever.
  static void Schedule(const Notification& notification);
  static void Cancel(int id);
  static void CancelAll();  // also those that are shown

  static const std::vector<Notification>& Scheduled();
};

}  // namespace engine
