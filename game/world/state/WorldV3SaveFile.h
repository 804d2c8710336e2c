#pragma once
#include <string>

namespace game {

// Larger values of the world map, as JSON texts. Stored with the preferences of the same frame, and copied to two files
// in case the preferences are lost.
class WorldV3SaveFile {
 public:
  static std::string Get(const std::string& key);                    // empty if there is none
  static bool Set(const std::string& key, const std::string& json);  // false if the text is unchanged
  static void Delete(const std::string& key);
  static void CopyToFiles();
};

}  // namespace game
