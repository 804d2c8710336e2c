#pragma once
#include <string>

#include "base/Record.h"

namespace sdk {

// The player's variant of the running tests. A remote-tuning item; empty values do not apply to the player.
struct AbTest {
  std::string cohortName;
  std::string segmentUuid, abTestUuid, cohortUuid, treatmentId, versionUuid;  // for analytics
  static const base::Record& Fields();
};

}  // namespace sdk
