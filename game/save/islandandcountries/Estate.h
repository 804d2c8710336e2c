#pragma once
#include <string>

namespace game {

// The player's island of the second mode, and the countries on the map of the world. They stay on the device on which
// they are played. The save only carries a copy of the furthest ones, for a device on which the player has none yet,
// such as a new phone. From then on, both devices have their own.
class Estate {
 public:
  // The preferences that hold the copies. CollectionsData mirrors them.
  static constexpr const char *IslandCopy = "VTL_Estate_Island", *WorldCopy = "VTL_Estate_World";

  // Copies the island and the countries of this device, unless the save has a copy that is further. Takes some
  // milliseconds, so SaveData calls it only at the start, and when the game leaves the screen or the account.
  static void Note();
  // Returns the copy that is further; if both are, the later one. Gives the same result on all devices. A damaged copy
  // never wins against a whole one.
  static std::string Further(const std::string& copy, const std::string& other);
  // Returns true if this device was set up from a backup, and `copy` shows what has happened since then on the phone of
  // the backup. Returns false as soon as the player has played on here. `copyKey` is IslandCopy or WorldCopy.
  static bool IsLaterThanBackup(const std::string& copyKey, const std::string& copy);
  // Takes over the island if the player has none here, and the countries if the player has won none here and the copy
  // is further. Takes over both if the copy is later than the backup of this device. Call it at each start, when the
  // save is loaded, and before anything reads the island or the world map.
  static void Settle();
};

}  // namespace game
