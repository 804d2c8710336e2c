#pragma once

namespace game {

// Earlier releases stored the owner of the local progress in several preferences. For a player who waited while another
// one played, they kept only the island and the countries.
struct EarlierOwners {
  // Moves this data into DevicePlayers. Call it before the save is loaded. Does nothing from the second start on.
  static void TakeOver();
};

}  // namespace game
