#pragma once
#include "base/Record.h"

namespace server {

// A period as the server tells it: how long ago it began and ended when the answer was written. Negative while that
// moment lies ahead.
struct TimingData {
  int StartDeltaSeconds = 0, EndDeltaSeconds = 0;
  bool operator==(const TimingData&) const = default;
  static const base::Record& Fields();
};
using CycleTiming = TimingData;  // of a live feature that begins anew again and again

}  // namespace server
