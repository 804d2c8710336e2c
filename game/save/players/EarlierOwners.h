#pragma once
#include <string>

namespace game {
struct DevicePlayer;

// The preferences in which earlier releases stored whose progress is on the device, and what they kept of players who
// waited while another one played.
struct EarlierOwners {
  // Moves this data into DevicePlayers. Call it at each start, before the save is loaded. Only the first call on a
  // device does something.
  static void TakeOver();
  // Sets `signIn` and `origin` of a player whose record `json` still has other marks in their place. `place` is the
  // beginning of the player's preferences, see DevicePlayers.
  static void ReadMarks(const std::string& json, const std::string& place, DevicePlayer& player);
};

}  // namespace game
