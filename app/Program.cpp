#include "app/Program.h"

#include <fcntl.h>
#include <sys/file.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <exception>
#include <random>
#include <stdexcept>
#include <string>
#include <thread>
#include <utility>

#include "app/Driver.h"
#include "app/Rest.h"
#include "base/MainThread.h"
#include "base/Random.h"
#include "engine/Loop.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Files.h"
#include "engine/platform/SoundDevice.h"
#include "engine/platform/Vibration.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/scene/Scene.h"
#include "scenes/Authored.h"
#include "server/core/settings/NakamaDebuggerEnvironmentOverrides.h"
#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace app {
using namespace engine;
using SteadyClock = std::chrono::steady_clock;

static constexpr const char* help = R"(./play               opens the game
./play --server NAME opens it with a server of assets/settings/NakamaSettings.json, from now on; `none` for no server
./play --data FOLDER opens it for the player whose files are there, such as a driven run with `data FOLDER/` leaves
./play --drive FILE  plays a script against it, off screen; app/Driver.h lists the commands
./play --help        this text
)";

void StartGame() {
  scenes::AddAll();
  Scenes::Load("Startup");
}

// Sixty frames a second, also on screens that show more.
static void WaitForNextFrame() {
  static constexpr auto frameTime = std::chrono::microseconds(16'667), slack = std::chrono::microseconds(2'000);
  static SteadyClock::time_point due = SteadyClock::now();
  due += frameTime;
  const SteadyClock::time_point now = SteadyClock::now();
  if (due < now - frameTime) due = now;
  if (due > now + slack) std::this_thread::sleep_until(due - slack / 2);
}

// The last save still reaches the server; then the program sleeps.
static void WaitWhileHidden() {
  constexpr double step = 0.05;
  for (double time = 0; time < Loop::hiddenSeconds; time += step) {
    if (Window::WaitForEvents(step)) return;
    Loop::WorkHidden();
  }
  Window::WaitForEvents();
}

static SteadyClock::time_point lastFrame;

static double SecondsSinceLastFrame() {
  const SteadyClock::time_point now = SteadyClock::now();
  return std::chrono::duration<double>(now - std::exchange(lastFrame, now)).count();
}
static void RunFrame() { Loop::RunFrame(SecondsSinceLastFrame()); }

// Whatever the player does ends the wait.
static void WaitWhileCalm(Rest::Kind rest) {
  constexpr double wait = 2.0 / 60, longWait = 1;
  if (rest == Rest::Kind::None) return;
  Window::WaitForEvents(rest == Rest::Kind::Still ? longWait : wait);
  if (rest == Rest::Kind::Still) Clock::StandStill(SecondsSinceLastFrame());
}

// The first frames run while the driver of the graphics card loads.
static void Open() {
  constexpr int width = 540, height = 960;
  lastFrame = SteadyClock::now();
  Window::Prepare();
  Window::Pretend(width, height);
  Graphics::HideWorld(true);
  StartGame();
  while (!Window::IsPrepared() && Graphics::IsWorldHidden()) RunFrame();
  Window::Open("Spin Drop", width, height, false);
  Graphics::Open(true);
  SoundDevice::Open();
  Vibration::Prepare();
}

// Two games would write over each other's progress. One that is just ending is waited for.
static void HoldPlayerFolder() {
  constexpr int tries = 50;
  const std::string path = Files::PlayerFolder();
  const int folder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);  // until the program ends
  for (int i = 0; folder >= 0 && flock(folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; ++i) {
    if (i == tries) throw std::runtime_error("the game is open already, with the progress in " + path);
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
}

static void Play() {
  constexpr double hurry = 3;  // seconds in which frames behind the loading screen follow each other at once
  base::MainThread::Adopt();
  base::Random::Shared() = base::Random::OfDecoration() =
      base::Random(static_cast<std::int32_t>(std::random_device()()));
  Open();
  Rest rest;
  for (int context = Window::Context(); Window::HandleEvents();) {
    if (Window::IsHidden()) {  // no frames: an iPhone ends a program that uses OpenGL in the background
      Graphics::SetDrawing(false);
      WaitWhileHidden();
      lastFrame = SteadyClock::now();
      rest.End();
      continue;
    }
    if (std::exchange(context, Window::Context()) != Window::Context()) {
      Graphics::Close();
      Graphics::Open(true);
    }
    Graphics::SetDrawing(!Scenes::Loaded().empty());
    RunFrame();
    if (Graphics::HasNewPicture()) Window::ShowPicture();
    if (!Graphics::IsWorldHidden() || Clock::RealTime() > hurry) WaitForNextFrame();
    WaitWhileCalm(rest.AfterFrame());
  }
  Loop::Quit();
  SoundDevice::Close();
  Window::Close();
}

// Phones have an allocator of their own, without these settings.
static void SetUpMemory() {
#ifdef __GLIBC__
  constexpr int large = 1024 * 1024;
  mallopt(M_MMAP_THRESHOLD, large);      // pictures go back to the system at once, and leave no holes behind
  mallopt(M_TRIM_THRESHOLD, 8 * large);  // small things do not, or each frame would ask for the same memory again
  mallopt(M_TOP_PAD, large);
#endif
}

int Run(int argumentCount, char** arguments) {
  SetUpMemory();
  const std::string first = argumentCount > 1 ? arguments[1] : "";
  try {
    if (first == "--drive" && argumentCount == 3) return Drive(arguments[2], StartGame);
    const bool hasServer = first == "--server" && argumentCount == 3, hasData = first == "--data" && argumentCount == 3;
    if (hasData) Files::SetPlayerFolder(arguments[2]);
    if (argumentCount == 1 || hasServer || hasData) {
      HoldPlayerFolder();
      if (hasServer) {
        const std::string server = arguments[2];
        server::NakamaDebuggerEnvironmentOverrides::CommitCustomFromDebugger(server == "none" ? "" : server);
      }
      Play();
      return 0;
    }
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  std::fputs(help, first == "--help" ? stdout : stderr);
  return first == "--help" ? 0 : 2;
}

}  // namespace app
