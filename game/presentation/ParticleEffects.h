#pragma once
#include "game/Game.h"

namespace game {

// Objects with particles on them and below.
void SetActive(Ref<GameObject> effect, bool active);  // endless particles begin by themselves; none: nothing happens
void PlayLoops(const GameObject& effect);             // only the endless ones
void PlayAll(const GameObject& effect);

}  // namespace game
