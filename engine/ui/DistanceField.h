#pragma once
#include <vector>

namespace engine {

// Coverage of 0 to 255, as a picture's alpha or a drawn glyph has it.
struct Coverage {
  const unsigned char* first = nullptr;
  int width = 0, height = 0;
  int step = 1;   // from one pixel to the next, in bytes
  int pitch = 0;  // from one row to the next
};

// How far each pixel is from the outline: below 0 inside. The result is `margin` pixels wider on every side. Where it
// is further than `reach`, nobody needs to know exactly how far.
std::vector<float> DistancesTo(const Coverage& shape, int margin, float reach = 1e9f);

}  // namespace engine
