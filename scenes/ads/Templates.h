#pragma once
#include "game/Game.h"

namespace scenes {

// Shows simulated adverts: one that covers everything for a few seconds and can be watched or closed, and a banner at
// the bottom.
void AddAdPlaceholder(engine::Scene& scene);

}  // namespace scenes
