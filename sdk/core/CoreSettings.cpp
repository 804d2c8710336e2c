#include "sdk/core/CoreSettings.h"

namespace sdk {
ENUM_NAMES(LogVerbosity, Debug, Info, Warning, Error)
RECORD_FIELDS(CoreSettings, bundleId, versionCode, installMode, enableConnectivityService, useNetworkMonitorOnAndroid,
              pollingIntervalMs, requestTimeoutSeconds, connectivityProbeUrl, connectivityProbeExpectedResponse,
              autoStartNetworkMonitor, mainThreadFrameBudgetMs, logAddTimestamp, logVerbosity, logVerbosityRelease,
              timeHeaderUrls, timeServerUrl)
}  // namespace sdk
