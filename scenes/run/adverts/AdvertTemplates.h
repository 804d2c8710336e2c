#pragma once
#include "game/common/Game.h"

namespace scenes {

// Adds simulated adverts, hidden until the game shows one: an advert that covers everything for a few seconds and can
// be closed early, and a banner at the bottom.
void AddAdPlaceholder(engine::Scene& scene);

}  // namespace scenes
