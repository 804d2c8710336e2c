#pragma once
#include <string>

namespace sdk {

// The name of this installation in analytics: random, made at the first use, then always the same. Main thread only.
struct AnalyticsUserIdHelper {
  static std::string GetUserId();
  static void Forget();  // the next use makes another one
};

}  // namespace sdk
