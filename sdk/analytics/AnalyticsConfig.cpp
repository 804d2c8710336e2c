/*
 * Lists the members that belong to each settings record; a member added to one of these structs
 * must be named here too.
 */
#include "sdk/analytics/AnalyticsConfig.h"

namespace sdk {
RECORD_FIELDS(AnalyticsConfig, waitIntervalSeconds, maxNumberOfEventsPerFile, enabledEvents,
              sessionIdRenewalIntervalInSeconds, eventLifeTimeInDays, fileIntervalInSeconds)
RECORD_FIELDS(AnalyticsRefactorRemoteConfig, useRefactoredModule)
RECORD_FIELDS(Funnel, name, steps)
RECORD_FIELDS(AnalyticsSettings, gatewayUrl, requestTimeoutSeconds, trackingIdKey, isLocalTimestampEnabled, funnels)
}  // namespace sdk
