#pragma once
#include "app/DrivenGame.h"

namespace app {

// Plays so many rounds of the second mode, and does there whatever chance has it: builds, attacks, steals, bets, buys,
// leaves for the map and comes back. Throws when no round follows for minutes, and when the player has something else
// than he was shown to win and to pay, also after a restart. Ends in the middle of something.
void PlayRounds(DrivenGame& game, int count);

// Plays on until there is a way back to the map, and takes it. Throws when that takes longer.
void LeaveTheIsland(DrivenGame& game, double seconds);

}  // namespace app
