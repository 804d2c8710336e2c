#pragma once

namespace server {

// A period as the server tells it: how long ago it began and ended when the answer was written. Negative while that
// moment lies ahead.
struct TimingData {
  int StartDeltaSeconds = 0, EndDeltaSeconds = 0;
};

}  // namespace server
