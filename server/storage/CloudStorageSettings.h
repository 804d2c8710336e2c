#pragma once
#include "base/Record.h"
#include "sdk/core/Compression.h"

namespace server {

// Settings of the synced storage, made with the build. Times are milliseconds.
struct CloudStorageSettingsAsset {
  sdk::CompressionAlgo compression = sdk::CompressionAlgo::GZip;  // of the files of objects
  bool autoSyncOnAuth = true;          // off: after sign-ins only once somebody else has synchronized
  bool enableObjectCache = true;       // off: each load gives an instance of its own, and none can be marked as dirty
  bool enableAutomaticBacking = true;  // writes what is dirty on a pause, when the focus is lost, and at the end
  bool enableFlushBatching = true;     // off: no more than 30 objects at once, dirty ones each alone
  bool enableFlushMetrics = false;     // a line in the log about every captureRate flushes
  int captureRate = 50;
  int maxFlushRetries = 3;
  int retryBaseDelayMs = 250;
  int retryMaxDelayMs = 5000;
  int maxSyncRetries = 2;
  int syncRetryBaseDelayMs = 250;
  int syncRetryMaxDelayMs = 2000;
  int maxSyncWaitRetries = 3;         // waits for another device
  int conflictResolverTimeoutMs = 0;  // 0: no limit
  int shortRpcDeadlineMs = 30000;     // of uploads; 0: none, like the next two
  int longRpcDeadlineMs = 90000;      // of reads
  int syncRpcDeadlineMs = 120000;
  std::string conflictResolverClass = "RemoteConflictResolver";  // nothing asks for these two: IStorageTypeRegistry
  int maxStorageKeys = 50;                                       // has the resolver and the keys
  static const base::Record& Fields();
};

}  // namespace server
