#pragma once

namespace debugger {

// Adds the debug screen to the game's first scene. Call it before starting the game. Builds for the store do not
// contain this folder.
//
// On a new device, five quick taps into the upper left corner open the screen. From then on there is a button.
void AddToGame();

}  // namespace debugger
