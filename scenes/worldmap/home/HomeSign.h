#pragma once
#include <vector>

#include "game/Game.h"

namespace scenes {

// The picture for the home screen: an island, or a globe once the world map is home. The texts say "MAP" or "WORLD".
void AddHomeSign(engine::Picture& picture, const std::vector<base::Ref<engine::Label>>& texts = {});

}  // namespace scenes
