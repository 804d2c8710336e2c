#pragma once
#include "base/SharedTask.h"

namespace server {

// What a sign-out asks before the account goes: found in the service registry. From any thread.
class IUnsyncedChangesSource {
 public:
  virtual ~IUnsyncedChangesSource() = default;
  virtual bool HasUnsyncedChanges() = 0;  // would anything be lost
  virtual base::SharedTask<> UploadBeforeLogoutAsync(base::CancellationToken token = {}) = 0;
};

}  // namespace server
