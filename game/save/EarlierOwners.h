#pragma once

namespace game {

// The preferences in which earlier releases stored whose progress is on the device, and what they kept of players who
// waited while another one played.
struct EarlierOwners {
  // Moves this data into DevicePlayers. Call it at each start, before the save is loaded. Only the first call on a
  // device does something.
  static void TakeOver();
};

}  // namespace game
