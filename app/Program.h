#pragma once

// The program around the game: reads the arguments, opens the window and runs frames until the player leaves.
namespace app {

int Run(int argumentCount, char** arguments);  // returns the exit code
void StartGame();                              // registers the game's scenes and loads the first

}  // namespace app
