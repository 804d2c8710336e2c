/*
 * Names the log verbosities and lists the fields of both settings structs for their Fields()
 * functions. The lists hold every field in the order of declaration, so a field added to a struct
 * belongs here, too.
 */
#include "sdk/core/CoreSettings.h"

namespace sdk {
ENUM_NAMES(LogVerbosity, Debug, Info, Warning, Error)
RECORD_FIELDS(LogFilteringSettings, filterOstraLogsWithVerbosity, enable3rdPartyLogsFiltering, enablePrefixLogFiltering,
              logFilteringPrefixes)
RECORD_FIELDS(CoreSettings, bundleId, versionCode, installMode, enableConnectivityService, useNetworkMonitorOnAndroid,
              pollingIntervalMs, requestTimeoutSeconds, connectivityProbeUrl, connectivityProbeExpectedResponse,
              autoStartNetworkMonitor, mainThreadFrameBudgetMs, enablePersistenceShadowCopy, logAddTimestamp,
              captureOstraLogs, logFilteringSettings, logVerbosityDevelopment, logVerbosityRelease, timeHeaderUrls,
              timeServerUrl)
}  // namespace sdk
