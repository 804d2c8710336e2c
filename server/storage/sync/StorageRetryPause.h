#pragma once
#include "server/storage/StorageCore.h"

namespace server {

// Between two tries of something that needs the server: waits that long, and then until the device is online, but not
// longer than `mostMs` in all. `waiting` begins the line in the log that says so.
// Called with the storage's lock held: whatever is to be saved meanwhile is written.
base::SharedTask<> PauseForRetryAsync(StorageCore& core, int pauseMs, int mostMs, std::string waiting,
                                      base::CancellationToken token);

}  // namespace server
