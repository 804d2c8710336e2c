#pragma once
#include <string>

namespace sdk {

// Returns a new random identifier, such as "8d7a1c1e-5f0b-4c3e-9b1a-2f6f0c9d1e77". Thread-safe.
std::string NewUuid();

}  // namespace sdk
