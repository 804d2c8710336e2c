#pragma once
#include "base/SharedTask.h"

namespace server {

// What the synced storage still owes the server when a player leaves; nothing without a storage.
class UnsyncedChangesBeforeLogout {
 public:
  static base::SharedTask<> UploadAsync(std::int64_t milliseconds, base::CancellationToken token);  // never fails
  static bool HasUnsyncedChanges();  // also when that cannot be read
};

}  // namespace server
