#pragma once
#include "base/SharedTask.h"

namespace server {

// What a sign-out asks before the account goes. That of the synced storage is in the service registry; others are added
// with UnsyncedChangesBeforeLogout::Add.
class IUnsyncedChangesSource {
 public:
  virtual ~IUnsyncedChangesSource() = default;
  virtual bool HasUnsyncedChanges() = 0;  // would anything be lost
  virtual base::SharedTask<> UploadBeforeLogoutAsync(base::CancellationToken token = {}) = 0;
};

}  // namespace server
