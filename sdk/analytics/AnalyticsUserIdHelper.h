#pragma once
#include <string>

namespace sdk {

// The random id of this installation in the analytics. Created at the first use, then kept. Main thread only.
struct AnalyticsUserIdHelper {
  static std::string GetUserId();
  static void Forget();  // the next use creates another id, in a new session, so that the server cannot connect the two
};

}  // namespace sdk
