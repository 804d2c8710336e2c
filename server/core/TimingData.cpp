/*
 * Lists the fields of TimingData in the order of their declaration.
 */
#include "server/core/TimingData.h"

namespace server {
RECORD_FIELDS(TimingData, StartDeltaSeconds, EndDeltaSeconds)
}
