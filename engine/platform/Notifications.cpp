// This system cannot show notifications while the game does not run: the list is only kept.
#include "engine/platform/Notifications.h"

namespace engine {

static std::vector<Notifications::Notification> scheduled;
static Notifications::Permission permission = Notifications::Permission::Allowed;

void Notifications::Initialize(const std::string&, const std::string&, const std::string&) {}
Notifications::Permission Notifications::CurrentPermission() { return permission; }
void Notifications::Pretend(Permission wanted) { permission = wanted; }

void Notifications::Schedule(const Notification& notification) {
  Cancel(notification.id);
  scheduled.push_back(notification);
}
void Notifications::Cancel(int id) {
  std::erase_if(scheduled, [id](const Notification& notification) { return notification.id == id; });
}
void Notifications::CancelAll() { scheduled.clear(); }
const std::vector<Notifications::Notification>& Notifications::Scheduled() { return scheduled; }

}  // namespace engine
