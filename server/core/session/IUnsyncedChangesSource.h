#pragma once
#include "base/SharedTask.h"

namespace server {

// Data that a sign-out uploads before it leaves the account. The source of the synced storage is in the service
// registry; add others with UnsyncedChangesBeforeLogout::Add.
class IUnsyncedChangesSource {
 public:
  virtual ~IUnsyncedChangesSource() = default;
  virtual bool HasUnsyncedChanges() = 0;  // true if a sign-out would lose something now
  virtual base::FreeTask<> UploadBeforeLogoutAsync(base::CancellationToken token = {}) = 0;
};

}  // namespace server
