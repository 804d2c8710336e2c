#pragma once
#include "game/common/Game.h"

namespace game {

// Functions for an effect object with particles on it and on its children.

// Activates or deactivates the effect. Endless particles start by themselves. Does nothing if `effect` is null.
void SetActive(Ref<GameObject> effect, bool active);
void PlayLoops(const GameObject& effect);  // plays only endless particles
void PlayAll(const GameObject& effect);

}  // namespace game
