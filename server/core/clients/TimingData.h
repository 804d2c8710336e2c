#pragma once
#include "base/Record.h"

namespace server {

// A period in the server's format: how many seconds before the response it has begun and ended. Negative for times
// after the response.
struct TimingData {
  int StartDeltaSeconds = 0, EndDeltaSeconds = 0;
  bool operator==(const TimingData&) const = default;
  static const base::Record& Fields();
};
using CycleTiming = TimingData;  // for live features that repeat

}  // namespace server
