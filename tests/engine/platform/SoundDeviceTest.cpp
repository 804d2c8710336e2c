#include <SDL.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <thread>

#include "engine/Loop.h"
#include "engine/platform/SoundDevice.h"

using namespace engine;

// A device that writes to a file is lost when the disk is full.
TEST(SoundDeviceTest, IsReplacedWhenItIsLost) {
  const std::filesystem::path heard = std::filesystem::path(testing::TempDir()) / "heard.raw";
  std::filesystem::remove(heard);
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", "/dev/full", 1);
  SoundDevice::Open();
  setenv("SDL_DISKAUDIOFILE", heard.c_str(), 1);
  for (int frames = 0; frames < 600 && !std::filesystem::exists(heard); ++frames) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    Loop::RunFrame(1.0 / 60);
  }
  EXPECT_TRUE(std::filesystem::exists(heard));
  SoundDevice::Close();
  unsetenv("SDL_AUDIODRIVER");
  unsetenv("SDL_DISKAUDIOFILE");
}
