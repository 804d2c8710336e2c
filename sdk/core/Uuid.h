#pragma once
#include <string>

namespace sdk {

// A new random identifier, such as "8d7a1c1e-5f0b-4c3e-9b1a-2f6f0c9d1e77". From any thread.
std::string NewUuid();

}  // namespace sdk
