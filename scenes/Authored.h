#pragma once

namespace scenes {

// Adds all scenes and templates of the game. Call it once, before the first scene is loaded.
void AddAll();

}  // namespace scenes
