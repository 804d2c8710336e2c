#pragma once

// The program around the game: reads its arguments, opens the window and runs frames until the player leaves.
namespace app {

int Run(int argumentCount, char** arguments);  // the exit code
void StartGame();                              // makes the game known and loads its first scene

}  // namespace app
