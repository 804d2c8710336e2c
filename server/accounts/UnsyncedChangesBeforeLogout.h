#pragma once
#include <memory>

#include "base/SharedTask.h"
#include "server/core/session/IUnsyncedChangesSource.h"

namespace server {

// Everything on the device that the server has not heard of when a player leaves: changes of the synced storage, which
// is found in the service registry, and those of the sources that were added. From any thread, if the sources allow it.
class UnsyncedChangesBeforeLogout {
 public:
  // Call once for each source, when it is ready to be asked. It is asked at every sign-out for as long as it lives.
  static void Add(std::weak_ptr<IUnsyncedChangesSource> source);

  // Has all sources upload at the same time, and ends when all have, or after `milliseconds`. Logs what fails; never
  // fails itself.
  static base::SharedTask<> UploadAsync(std::int64_t milliseconds, base::CancellationToken token);
  static bool HasUnsyncedChanges();  // also true when a source fails to tell
};

}  // namespace server
