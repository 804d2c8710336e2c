#pragma once
#include <cstdint>
#include <string>

namespace game {

// 64-bit preferences. Each number is stored twice: the whole value under the key with Suffix, and the nearest int under
// the key itself, for code that reads only ints.
class PlayerPrefsLong {
 public:
  static constexpr const char* Suffix = ".long";  // appended to the key for the whole value
  static std::int64_t Get(const std::string& key, std::int64_t otherwise = 0);
  static void Set(const std::string& key, std::int64_t value);
};

}  // namespace game
