#pragma once

namespace game {

// Earlier releases noted in several places whose progress is on the device, and kept only island and countries of a
// player who was away.
struct EarlierOwners {
  static void TakeOver();  // into DevicePlayers, before the save is loaded. Does nothing from the second start on
};

}  // namespace game
