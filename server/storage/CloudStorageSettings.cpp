/*
 * Names the storage settings' fields for the record that Fields() returns; a field added to the
 * struct is not part of it until it is named here.
 */
#include "server/storage/CloudStorageSettings.h"

namespace server {
RECORD_FIELDS(CloudStorageSettingsAsset, compression, autoSyncOnAuth, enableObjectCache, enableAutomaticBacking,
              enableFlushBatching, enableFlushMetrics, captureRate, maxFlushRetries, retryBaseDelayMs, retryMaxDelayMs,
              maxSyncRetries, syncRetryBaseDelayMs, syncRetryMaxDelayMs, maxSyncWaitRetries, conflictResolverTimeoutMs,
              shortRpcDeadlineMs, longRpcDeadlineMs, syncRpcDeadlineMs, conflictResolverClass, maxStorageKeys)
}  // namespace server
