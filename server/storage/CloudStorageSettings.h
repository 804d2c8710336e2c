#pragma once
#include "base/Record.h"
#include "sdk/core/Compression.h"

namespace server {

// Settings of the synced storage, fixed in the build. Times are in milliseconds.
struct CloudStorageSettingsAsset {
  sdk::CompressionAlgo compression = sdk::CompressionAlgo::GZip;  // for the objects' files
  bool autoSyncOnAuth = true;     // off: sign-ins synchronize only after other code has synchronized once
  bool enableObjectCache = true;  // off: objects cannot be marked as dirty; callers write each change with Flush
  // Saves and uploads dirty objects when the game goes to the background, loses the focus or ends.
  bool enableAutomaticBacking = true;
  // Off: FlushMany accepts at most 30 objects, and dirty objects are written one by one.
  bool enableFlushBatching = true;
  bool enableFlushMetrics = false;  // logs a summary every captureRate flushes
  int captureRate = 50;
  int maxFlushRetries = 3;
  int retryBaseDelayMs = 250;
  int retryMaxDelayMs = 5000;
  int maxSyncRetries = 2;
  int syncRetryBaseDelayMs = 250;
  int syncRetryMaxDelayMs = 2000;
  int maxSyncWaitRetries = 3;         // while another device synchronizes
  int conflictResolverTimeoutMs = 0;  // 0: no limit
  int shortRpcDeadlineMs = 30000;     // for uploads; for each of these deadlines, 0 means none
  int longRpcDeadlineMs = 90000;      // for reads
  int syncRpcDeadlineMs = 120000;
  // Unused, like maxStorageKeys; IStorageTypeRegistry defines the resolver and the keys.
  std::string conflictResolverClass = "RemoteConflictResolver";
  int maxStorageKeys = 50;
  static const base::Record& Fields();
};

}  // namespace server
