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

namespace {
// SDL's device that writes what is heard to a file. It cannot be opened when the file cannot be made, and is lost when
// the disk is full.
class SoundDeviceTest : public testing::Test {
 protected:
  SoundDeviceTest() {
    setenv("SDL_AUDIODRIVER", "disk", 1);
    std::filesystem::remove(heard);
  }
  ~SoundDeviceTest() override {
    SoundDevice::Close();
    unsetenv("SDL_AUDIODRIVER");
    unsetenv("SDL_DISKAUDIOFILE");
  }
  static void WriteTo(const std::filesystem::path& file) { setenv("SDL_DISKAUDIOFILE", file.c_str(), 1); }
  static bool RunUntil(const std::function<bool()>& isSo) {
    for (int frames = 0; frames < 600 && !isSo(); ++frames) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      Clock::BeginFrame(1.0 / 60);
      AppEvents::Frame.Raise();
    }
    return isSo();
  }
  const std::filesystem::path heard = std::filesystem::path(testing::TempDir()) / "heard.raw";
  const std::filesystem::path missing = "/missing/heard.raw";
  const base::LogCapture log;
};
}  // namespace

TEST_F(SoundDeviceTest, IsReplacedWhenItIsLost) {
  WriteTo("/dev/full");
  SoundDevice::Open();
  WriteTo(missing);
  EXPECT_TRUE(RunUntil([&] { return log.Has("no sound until there is a device again"); }));
  WriteTo(heard);
  EXPECT_TRUE(RunUntil([&] { return std::filesystem::exists(heard); }));
}

TEST_F(SoundDeviceTest, IsOpenedLaterWhenThereIsNoneAtTheStart) {
  WriteTo(missing);
  SoundDevice::Open();
  EXPECT_TRUE(log.Has("no sound"));
  WriteTo(heard);
  EXPECT_TRUE(RunUntil([&] { return std::filesystem::exists(heard); }));
}
