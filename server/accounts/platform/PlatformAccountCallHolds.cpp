#include "server/accounts/platform/PlatformAccountCallHolds.h"

namespace server {

std::shared_ptr<void> PlatformAccountCallHolds::Hold() {
  const std::lock_guard lock(mutex_);
  ++held_;
  return {this, [self = shared_from_this()](void*) { self->End(); }};
}
void PlatformAccountCallHolds::End() {
  const std::lock_guard lock(mutex_);
  --held_;
}
bool PlatformAccountCallHolds::IsAnyHeld() const {
  const std::lock_guard lock(mutex_);
  return held_ > 0;
}

bool PlatformAccountCallHolds::TryWhileNoneHeld(const std::function<void()>& enter) {
  const std::lock_guard lock(mutex_);
  if (held_ > 0) return false;
  enter();
  return true;
}

}  // namespace server
