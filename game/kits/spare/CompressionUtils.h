#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// Texts in the LZF format, which is quick to unpack.
class CompressionUtils {
 public:
  static std::vector<std::uint8_t> Compress(std::string_view text);
  static std::string Uncompress(const std::vector<std::uint8_t>& bytes);  // throws when they are damaged
};

}  // namespace game
