#include <SDL.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/stat.h>
#include <unistd.h>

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
// Uses SDL's device that writes the sound to a file. Opening it fails if the file cannot be created. The device is lost
// when the file is a pipe whose reader has closed it.
class SoundDeviceTest : public testing::Test {
 protected:
  SoundDeviceTest() {
    setenv("SDL_AUDIODRIVER", "disk", 1);
    std::filesystem::remove(heard);
    std::filesystem::remove(pipe);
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
  const std::filesystem::path pipe = std::filesystem::path(testing::TempDir()) / "pipe";
  const std::filesystem::path missing = "/missing/heard.raw";
  const base::LogCapture log;
};
}  // namespace

TEST_F(SoundDeviceTest, IsOpenedAgainAfterItWasLost) {
  signal(SIGPIPE, SIG_IGN);
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
  const int reader = open(pipe.c_str(), O_RDONLY | O_NONBLOCK);
  WriteTo(pipe);
  SoundDevice::Open();
  EXPECT_FALSE(log.Has("no sound"));
  WriteTo(missing);
  close(reader);
  EXPECT_TRUE(RunUntil([&] { return log.Has("no sound until a sound device is available again"); }));
  WriteTo(heard);
  EXPECT_TRUE(RunUntil([&] { return std::filesystem::exists(heard); }));
}

TEST_F(SoundDeviceTest, IsOpenedAtOnceWhenThePlayerReturns) {
  for (const auto& event : {&AppEvents::Focus, &AppEvents::Pause}) {
    std::filesystem::remove(heard);
    WriteTo(missing);
    SoundDevice::Open();
    for (int second = 0; second < 40; ++second) {  // the pauses between the attempts have grown
      Clock::BeginFrame(1);
      AppEvents::Frame.Raise();
    }
    WriteTo(heard);
    event->Raise(event == &AppEvents::Focus);
    Clock::BeginFrame(1.0 / 60);
    AppEvents::Frame.Raise();
    EXPECT_TRUE(std::filesystem::exists(heard));
    SoundDevice::Close();
  }
}

TEST_F(SoundDeviceTest, IsOpenedLaterIfMissingAtTheStart) {
  WriteTo(missing);
  SoundDevice::Open();
  EXPECT_TRUE(log.Has("no sound"));
  WriteTo(heard);
  EXPECT_TRUE(RunUntil([&] { return std::filesystem::exists(heard); }));
}
