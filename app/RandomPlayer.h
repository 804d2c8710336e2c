#pragma once
#include "app/DrivenGame.h"

namespace app {

// Players who do not play by the book.

void TapRandomly(DrivenGame& game, double seconds);  // and drag

// The same, while the connection comes and goes, adverts do not answer, and the player presses the back key, leaves and
// comes back. In the end all is as it was.
void MakeTrouble(DrivenGame& game, double seconds);

}  // namespace app
