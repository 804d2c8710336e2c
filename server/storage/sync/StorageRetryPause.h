#pragma once
#include "server/storage/StorageCore.h"

namespace server {

// Waits between two attempts of a request: first `pauseMs`, then until the device is online, but at most `mostMs` in
// total. `waiting` begins the log line. Call with the lock of StorageService held; saves that other callers request are
// still written to their files during the wait.
base::FreeTask<> PauseForRetryAsync(StorageCore& core, int pauseMs, int mostMs, std::string waiting,
                                    base::CancellationToken token);

}  // namespace server
