#pragma once
#include <optional>
#include <string>

namespace engine {

// Reads photos as small as they are needed: one of a good camera would take hundreds of megabytes. Any thread.
class Jpeg {
 public:
  // The longer side is halved up to three times, until it is no longer than that. None when it is no such picture.
  static std::optional<Jpeg> Read(const std::string& file, int longestSide);

  int width = 0, height = 0;
  std::string bytes;  // red, green, blue and alpha, the top row first
};

}  // namespace engine
