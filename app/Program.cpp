#include "app/Program.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <random>
#include <stdexcept>
#include <string>
#include <thread>
#include <utility>

#include "app/Driver.h"
#include "app/FramePace.h"
#include "app/Rest.h"
#include "base/Log.h"
#include "base/MainThread.h"
#include "base/Random.h"
#include "engine/Loop.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Files.h"
#include "engine/platform/PlayerFolder.h"
#include "engine/platform/SoundDevice.h"
#include "engine/platform/SystemLog.h"
#include "engine/platform/Vibration.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/scene/Scene.h"
#include "game/home/startup/StartGate.h"
#include "scenes/Authored.h"
#include "sdk/core/SettingsAsset.h"
#include "server/core/settings/NakamaDebuggerEnvironmentOverrides.h"
#include "server/core/settings/NakamaSettingsAsset.h"
#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace app {
using namespace engine;
using SteadyClock = std::chrono::steady_clock;

void StartGame() {
  scenes::AddAll();
  Scenes::Load("Startup");
}

static void WaitForNextFrame() {
  static FramePace pace;
  const double now = std::chrono::duration<double>(SteadyClock::now().time_since_epoch()).count();
  const double wait = pace.NextFrame(now, Window::PictureTime()) - now;
  if (wait > 0) std::this_thread::sleep_for(std::chrono::duration<double>(wait));
}

// Runs posted calls for half a minute, so that the last save reaches the server. Then the program sleeps.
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

// Any input of the player ends the wait.
static void WaitWhileCalm(Rest::Kind rest) {
  constexpr double wait = 2.0 / 60, longWait = 1;
  if (rest == Rest::Kind::None) return;
  Window::WaitForEvents(rest == Rest::Kind::Still ? longWait : wait);
  if (rest == Rest::Kind::Still) Clock::StandStill(SecondsSinceLastFrame());
}

// The first frames run while the graphics driver loads.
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

// Throws if the settings have no server of this name.
static void ChooseServer(const std::string& name) {
  const auto settings = sdk::SettingsAsset::LoadFromResources<server::NakamaSettingsAsset>("NakamaSettings");
  const auto isChosen = [&name](const auto& server) { return server.name == name; };
  if (name != "none" && (!settings || std::ranges::none_of(settings->customEnvironments, isChosen))) {
    throw std::invalid_argument("There is no server \"" + name + "\" in assets/settings/NakamaSettings.json.");
  }
  server::NakamaDebuggerEnvironmentOverrides::CommitCustomFromDebugger(name == "none" ? "" : name);
}

// If the working folder has no `assets`, uses the `assets` of a folder above the program.
static void FindAssets() {
  namespace fs = std::filesystem;
  std::error_code error;
  if (fs::is_directory("assets", error)) return;
  for (fs::path folder = fs::read_symlink("/proc/self/exe", error); folder.has_relative_path();) {
    folder = folder.parent_path();
    if (fs::is_directory(folder / "assets", error)) return Files::SetAssetFolder(folder / "assets");
  }
  base::LogWarning("The folder \"assets\" is missing, both in the working folder and above the program.");
}

static void Play() {
  constexpr double hurry = 3;  // seconds; during this time, frames behind the loading screen follow without a pause
  base::MainThread::Adopt();
  base::Random::Shared() = base::Random::OfDecoration() =
      base::Random(static_cast<std::int32_t>(std::random_device()()));
  Open();
  Rest rest;
  while (Window::HandleEvents() && !game::StartGate::HasGivenUp()) {
    if (Window::IsHidden()) {  // an iPhone ends programs that use OpenGL in the background
      Graphics::SetDrawing(false);
      WaitWhileHidden();
      lastFrame = SteadyClock::now();
      rest.End();
      continue;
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

// Phones have another allocator, without these settings.
static void SetUpMemory() {
#ifdef __GLIBC__
  constexpr int large = 1024 * 1024;
  mallopt(M_MMAP_THRESHOLD, large);      // returns the memory of pictures to the system at once, and avoids gaps
  mallopt(M_TRIM_THRESHOLD, 8 * large);  // keeps the memory of small objects, which each frame would request again
  mallopt(M_TOP_PAD, large);
#endif
}

int Run(int argumentCount, char** arguments) {
  SystemLog::UseOnPhones();
  SetUpMemory();
  const std::string first = argumentCount > 1 ? arguments[1] : "";
  FindAssets();
  try {
    if (first == "--drive" && argumentCount == 3) return Drive(arguments[2], StartGame);
    const bool hasServer = first == "--server" && argumentCount == 3, hasData = first == "--data" && argumentCount == 3;
    if (hasData) Files::SetPlayerFolder(arguments[2]);
    if (argumentCount == 1 || hasServer || hasData) {
      PlayerFolder::KeepOthersOut();
      if (hasServer) {
        if (PlayerFolder::Check() != PlayerFolder::State::Ready) {
          throw std::runtime_error(
              "cannot choose the server: the player's files are in use by another copy of the game, or unreadable");
        }
        ChooseServer(arguments[2]);
      }
      Play();
      return game::StartGate::HasGivenUp() ? 1 : 0;
    }
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  std::fputs("Wrong options. The game has the same options as ./play; see ./play --help.\n", stderr);
  return 2;
}

}  // namespace app
