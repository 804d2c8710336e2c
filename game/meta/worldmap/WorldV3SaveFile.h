#pragma once
#include <string>

namespace game {

// Larger values of the world map, as JSON texts under keys in one file of the player's.
class WorldV3SaveFile {
 public:
  static std::string Get(const std::string& key);  // empty when there is none
  // On the disk when it returns; logs a failure. False when the same text was there already.
  static bool Set(const std::string& key, const std::string& json);
  static void Delete(const std::string& key);
  static void Forget();  // what was read: the player's folder is another one
};

}  // namespace game
