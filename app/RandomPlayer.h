#pragma once
#include "app/DrivenGame.h"

namespace app {

// Players who tap without a plan.

void TapRandomly(DrivenGame& game, double seconds);  // taps and drags at random places

// The same, with a changing connection and adverts that do not answer. The player also presses the back key, leaves and
// comes back. At the end all settings are as before.
void MakeTrouble(DrivenGame& game, double seconds);

}  // namespace app
