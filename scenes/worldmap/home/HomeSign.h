#pragma once
#include <vector>

#include "game/Game.h"

namespace scenes {

// A picture that stands for the home screen: an island, and a globe as soon as the world is home. The texts say "MAP"
// or "WORLD".
void AddHomeSign(engine::Picture& picture, const std::vector<base::Ref<engine::Label>>& texts = {});

}  // namespace scenes
