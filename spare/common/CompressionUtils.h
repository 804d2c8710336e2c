#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// Compresses texts in the LZF format, which can be uncompressed quickly.
class CompressionUtils {
 public:
  static std::vector<std::uint8_t> Compress(std::string_view text);
  static std::string Uncompress(const std::vector<std::uint8_t>& bytes);  // throws if `bytes` is not valid LZF
};

}  // namespace game
