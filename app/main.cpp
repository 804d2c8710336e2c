#include <SDL_main.h>  // a phone starts the game by another name

#include <cstdlib>

#include "app/Program.h"
#include "engine/platform/CountMemory.h"
#ifdef WITH_DEBUGGER
#include "debugger/Debugger.h"
#else
#include "sdk/core/PlatformUtils.h"
#endif

int main(int argumentCount, char** arguments) {
#ifdef WITH_DEBUGGER
  debugger::AddToGame();
#else
  sdk::PlatformUtils::IsForStores = true;
#endif
  // Android would keep the process and start the next game with the old static objects.
  std::exit(app::Run(argumentCount, arguments));
}
