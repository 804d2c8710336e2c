#pragma once
#include <string>

namespace game {

// Larger values of the world map, as JSON texts under keys. They are stored with the preferences of the same frame; two
// files have a copy, for a player whose preferences get lost.
class WorldV3SaveFile {
 public:
  static std::string Get(const std::string& key);                    // empty when there is none
  static bool Set(const std::string& key, const std::string& json);  // false when the same text was there already
  static void Delete(const std::string& key);
  static void CopyToFiles();  // waits for the disk: when the game is put away
  static void Forget();       // what was read: the player's folder is another one
};

}  // namespace game
