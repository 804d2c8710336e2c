#pragma once
#include <initializer_list>

#include "app/DrivenGame.h"

namespace app {

// Players who do not play by the book.

void TapRandomly(DrivenGame& game, double seconds);  // and drag

// The same, while the connection comes and goes, adverts do not answer, and the player presses the back key, leaves and
// comes back. In the end all is as it was.
void MakeTrouble(DrivenGame& game, double seconds);

// In place of the first frame: opens the game for a player who has come this far, up to where a touch begins the level.
void GoToLevel(DrivenGame& game, int level);

// Taps the first of these controls that can be seen. False when there is none.
bool TapOneOf(DrivenGame& game, std::initializer_list<const char*> names);
bool TapWhatLeadsOn(DrivenGame& game);  // closes what is open, or goes on to the next level

// Closes what is open by tapping what can be seen, and wins a level. Throws when that takes longer.
void WinLevel(DrivenGame& game, double seconds);

}  // namespace app
