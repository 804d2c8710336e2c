#include <SDL.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <functional>
#include <thread>

#include "base/Log.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"
#include "engine/platform/SoundDevice.h"

using namespace engine;

// A device that writes to a file is lost when the disk is full. For a while the phone has no other one.
TEST(SoundDeviceTest, IsReplacedWhenItIsLost) {
  const std::filesystem::path heard = std::filesystem::path(testing::TempDir()) / "heard.raw";
  std::filesystem::remove(heard);
  const base::LogCapture log;
  const auto runUntil = [](const std::function<bool()>& isSo) {
    for (int frames = 0; frames < 600 && !isSo(); ++frames) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      Clock::BeginFrame(1.0 / 60);
      AppEvents::Frame.Raise();
    }
    return isSo();
  };
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", "/dev/full", 1);
  SoundDevice::Open();
  setenv("SDL_DISKAUDIOFILE", "/missing/heard.raw", 1);
  EXPECT_TRUE(runUntil([&] { return log.Has("no sound until there is a device again"); }));
  setenv("SDL_DISKAUDIOFILE", heard.c_str(), 1);
  EXPECT_TRUE(runUntil([&] { return std::filesystem::exists(heard); }));
  SoundDevice::Close();
  unsetenv("SDL_AUDIODRIVER");
  unsetenv("SDL_DISKAUDIOFILE");
}
