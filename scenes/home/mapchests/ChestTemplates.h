/*
 * Declares the function that puts chests on the map.
 */
#pragma once
#include "game/common/Game.h"

namespace scenes {

void AddChestsOnMap(engine::GameObject& home, engine::Rect& screen, engine::Button& play);

}  // namespace scenes
