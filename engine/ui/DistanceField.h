#pragma once
#include <vector>

namespace engine {

// Coverage from 0 to 255, such as a picture's alpha or a drawn glyph.
struct Coverage {
  const unsigned char* first = nullptr;
  int width = 0, height = 0;
  int step = 1;   // bytes from one pixel to the next
  int pitch = 0;  // bytes from one row to the next
};

// Returns each pixel's distance from the outline, negative inside. The result is `margin` pixels wider on every side.
// Distances beyond `reach` pixels may be wrong by about a pixel.
std::vector<float> DistancesTo(const Coverage& shape, int margin, float reach = 1e9f);

}  // namespace engine
