#pragma once
#include "app/DrivenGame.h"

namespace app {

// Plays `count` rounds of the second mode with random actions: builds, attacks, steals, bets, buys, leaves for the map
// and comes back. Throws if no new round begins for three minutes although the player has energy. Also throws if the
// player's cash, energy, stars or shields are not the sum of the shown wins and payments. Returns soon after the last
// round has begun.
void PlayRounds(DrivenGame& game, int count);

// Plays on until there is a way back to the map, and takes it. Throws if that takes longer than `seconds`.
void LeaveTheIsland(DrivenGame& game, double seconds);

}  // namespace app
