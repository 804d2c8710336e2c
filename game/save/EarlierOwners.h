#pragma once

namespace game {

// Earlier releases noted in several places whose progress is on the device. For a player who was away, they kept only
// the island and the countries.
struct EarlierOwners {
  // Moves these notes into DevicePlayers. Call it before the save is loaded. Does nothing from the second start on.
  static void TakeOver();
};

}  // namespace game
