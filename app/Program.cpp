#include "app/Program.h"

#include <SDL.h>

#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "scenes/Authored.h"

namespace app {
using namespace engine;

int Run(int, char**) {
  base::MainThread::Adopt();
  Window::Open("Tower", 540, 960, false);
  Graphics::Open();
  scenes::AddAll();
  Uint64 last = SDL_GetPerformanceCounter();
  while (Window::HandleEvents()) {
    const Uint64 now = SDL_GetPerformanceCounter();
    Loop::RunFrame(static_cast<double>(now - last) / static_cast<double>(SDL_GetPerformanceFrequency()));
    last = now;
    Window::ShowPicture();
  }
  Loop::Quit();
  Window::Close();
  return 0;
}

}  // namespace app
