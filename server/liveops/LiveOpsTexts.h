#pragma once
#include "server/storage/IStorageService.h"

namespace server {

// What the log says of a live feature's containers and of what the device keeps of them. Each feature has its own,
// whole, so that a search for a line of the log finds it.
struct LiveOpsTexts {
  // The storage has dropped what it had.
  const char* stillLive;   // but that was before this was loaded
  const char* wasReset;    // for a sign-out
  const char* wasDeleted;  // for another account
  const char* loadInterrupted;
  const char* loadDiscarded;
  const char* loadWasDeleted = loadDiscarded;  // no sooner loaded than dropped
  const char* loadGivenUp;                     // after so many times

  const char* bindIgnored;  // after the end of the service
  const char* bindAborted;  // another account came meanwhile
  const char* syncOutdated = "";
  const char* syncCancelled = "The sync was cancelled.";
  const char* notReady = "";           // why there is no answer of the server
  const char* notReadyButKept = "{}";  // but the device has a state of this container
  const char* handlerThrew = "A container handler threw during teardown; continuing.";
};

// One class of stored objects that a live feature keeps, and what the log says when that fails.
struct LiveOpsStored {
  StorageType type;
  const char* loadFailed = "Failed to load data cache: {}";
  const char* flushFailed = "Cache flush failed: {}";
  const char* flushCancelled =
      "Cache flush cancelled; coordinator stops without retrying. Pending writes will be picked up by the next "
      "RequestCacheFlush call.";
};

}  // namespace server
