#pragma once

namespace debugger {

// Gives the game its debug screen, from its first scene on. For the program, before it starts the game; a store's build
// has nothing of this folder.
//
// On a new device five quick taps into the upper left corner of the screen open it. From then on a button does.
void AddToGame();

}  // namespace debugger
