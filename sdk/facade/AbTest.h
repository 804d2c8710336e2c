#pragma once
#include <string>

#include "base/Record.h"

namespace sdk {

// Which variant of the running tests this player has. A remote-tuning item; what is empty does not apply to him.
struct AbTest {
  std::string cohortName;
  std::string segmentUuid, abTestUuid, cohortUuid, treatmentId, versionUuid;  // for analytics
  static const base::Record& Fields();
};

}  // namespace sdk
