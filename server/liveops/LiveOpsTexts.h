#pragma once
#include "server/storage/IStorageService.h"

namespace server {

// The log lines about a live feature's containers and stored objects. Each feature has its own complete lines, so that
// a search for a line finds the feature.
struct LiveOpsTexts {
  // One of these lines is logged when the storage reports that its objects are invalid. `stillLive`: this feature's
  // objects are valid all the same. `wasReset`: the player has signed out. `wasDeleted`: another account has signed in,
  // or the objects were deleted.
  const char* stillLive;
  const char* wasReset;
  const char* wasDeleted;
  const char* loadInterrupted;
  const char* loadDiscarded;
  const char* loadWasDeleted = loadDiscarded;  // the objects were deleted while they were loaded
  const char* loadGivenUp;                     // argument: the number of interrupted loads

  const char* bindIgnored;  // the service has shut down
  const char* bindAborted;  // the account has changed during the bind
  const char* syncOutdated = "";
  const char* syncCancelled = "The sync was cancelled.";
  // Without a signed-in player, a sync returns an error with the message `notReady`. If the device has a state of the
  // container, the sync returns that state instead and logs `notReadyButKept`; argument: the container's id.
  const char* notReady = "";
  const char* notReadyButKept = "{}";
  const char* handlerThrew = "A container handler threw during teardown; continuing.";
};

// One stored class of a live feature, with the log lines for its failures.
struct LiveOpsStored {
  StorageType type;
  const char* loadFailed = "Failed to load data cache: {}";
  const char* flushFailed = "Cache flush failed: {}";
  const char* flushCancelled =
      "Cache flush cancelled; coordinator stops without retrying. Pending writes will be picked up by the next "
      "RequestCacheFlush call.";
};

}  // namespace server
