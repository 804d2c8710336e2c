/*
 * Lists the fields of TimingData, start before end, for its record description.
 */
#include "server/core/clients/TimingData.h"

namespace server {
RECORD_FIELDS(TimingData, StartDeltaSeconds, EndDeltaSeconds)
}
