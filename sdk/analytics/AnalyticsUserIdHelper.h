#pragma once
#include <string>

namespace sdk {

// The name of this installation in analytics: random, made at the first use, then always the same. Main thread only.
struct AnalyticsUserIdHelper {
  static std::string GetUserId();
  static void Forget();  // the next use makes another id, in a new session: nobody can tell that both are one player
};

}  // namespace sdk
