#pragma once
#include <memory>

#include "base/SharedTask.h"
#include "server/core/session/IUnsyncedChangesSource.h"

namespace server {

// All changes on the device that the server does not have yet when a player leaves: those of the synced storage, which
// is found in the service registry, and those of all added sources. Thread-safe if the sources are.
class UnsyncedChangesBeforeLogout {
 public:
  // Call it once for each source, when the source is ready. It is asked at every sign-out as long as it lives.
  static void Add(std::weak_ptr<IUnsyncedChangesSource> source);

  // Lets all sources upload at the same time, and cancels the uploads after `milliseconds`. Ends after this time at the
  // latest, even if a source ignores its token. Logs failures; never fails.
  static base::FreeTask<> UploadAsync(std::int64_t milliseconds, base::CancellationToken token);
  static bool HasUnsyncedChanges();  // also true if a source throws
};

}  // namespace server
