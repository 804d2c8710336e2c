#pragma once
#include <algorithm>
#include <chrono>

namespace base::detail {

// Limits `seconds` to what the waits of the standard library accept.
inline std::chrono::duration<double> LongestWait(double seconds) {
  return std::chrono::duration<double>(std::min(seconds, 1e9));
}

}  // namespace base::detail
