#pragma once
#include "app/DrivenGame.h"

namespace app {

// Simulated players that touch the screen at random, for some seconds of a driven run.

void TapRandomly(DrivenGame& game, double seconds);  // taps and drags

// Like TapRandomly. Also breaks the connection, lets adverts be missing or answer late, wrongly or never, lets the
// store refuse payments or answer late, presses the back key, and puts the game into the background. At times, switches
// on Autoplay, which turns the tower so that some levels are won. At the end, the connection, the adverts and the store
// work. Throws if the game's time stops while the screen shows no reason
// for it, such as a popup or an advert. Also throws if there is nothing to tap for 25 seconds.
void MakeTrouble(DrivenGame& game, double seconds);

}  // namespace app
