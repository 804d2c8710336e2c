#pragma once
#include <string>

namespace engine {

// Shapes of spilled paint as distance fields with one byte per pixel: 128 is the edge, and higher values are inside.
// Only this folder uses it.
struct Splats {
  static constexpr int Count = 6, Size = 128;
  static std::string Make(int index);  // Size x Size
};

}  // namespace engine
