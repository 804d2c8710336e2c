#pragma once
#include <algorithm>
#include <chrono>

namespace base::detail {

// So many seconds for the standard library's waits, whose clocks cannot count to infinity.
inline std::chrono::duration<double> LongestWait(double seconds) {
  return std::chrono::duration<double>(std::min(seconds, 1e9));
}

}  // namespace base::detail
