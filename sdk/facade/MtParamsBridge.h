#pragma once
#include <map>
#include <string>

#include "base/SharedTask.h"

namespace sdk {

// What requests for remote tuning say about player and device: counters, "session_id", "locale" (left out when the
// device does not tell) and "adjust_ad_Id", which has only zeros when the attribution service takes longer than five
// seconds. A new map each time. Call it on the main thread.
struct MtParamsBridge {
  static base::SharedTask<std::map<std::string, std::string>> GetMtParamsAsync(std::int64_t patienceMs = 5000);
};

}  // namespace sdk
