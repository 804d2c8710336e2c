#pragma once
#include <string>

#include "base/Record.h"

namespace sdk {

// The running A/B test and the player's variant in it. An item of the remote tuning. Texts that the tuning does not set
// for this player are empty.
struct AbTest {
  std::string cohortName;
  std::string segmentUuid, abTestUuid, cohortUuid, treatmentId, versionUuid;  // for analytics
  static const base::Record& Fields();
};

}  // namespace sdk
