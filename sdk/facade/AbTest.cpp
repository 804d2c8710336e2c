/*
 * Defines the record that lists the text fields of AbTest.
 */
#include "sdk/facade/AbTest.h"

namespace sdk {
RECORD_FIELDS(AbTest, cohortName, segmentUuid, abTestUuid, cohortUuid, treatmentId, versionUuid)
}  // namespace sdk
