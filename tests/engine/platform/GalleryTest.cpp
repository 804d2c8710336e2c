#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <optional>
#include <thread>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Gallery.h"

using engine::Gallery;

namespace {
// Installs a desktop dialog that runs this shell command.
void UseDialog(const std::string& does) {
  const std::filesystem::path folder = testing::TempDir() + "gallery", program = folder / "zenity";
  std::filesystem::create_directories(folder);
  std::ofstream(program) << "#!/bin/sh\n" << does << "\n";
  std::filesystem::permissions(program, std::filesystem::perms::all);
  setenv("PATH", (folder.string() + ":" + std::getenv("PATH")).c_str(), 1);
}

std::string Choose() {
  std::optional<std::string> chosen;
  Gallery::Choose([&](const std::string& file) { chosen = file; });
  EXPECT_TRUE(Gallery::IsBusy());
  while (!chosen) {
    base::MainThread::RunPosted();
    std::this_thread::yield();
  }
  EXPECT_FALSE(Gallery::IsBusy());
  return *chosen;
}
}  // namespace

TEST(GalleryTest, ReturnsTheChosenFileOrAnEmptyText) {
  base::MainThread::Adopt();
  UseDialog("echo '/home/mia/a cat.png'");
  EXPECT_EQ(Choose(), "/home/mia/a cat.png");
  UseDialog("exit 1");  // the player has closed the dialog
  EXPECT_EQ(Choose(), "");
  const base::LogCapture log;
  UseDialog("exit 127");
  EXPECT_EQ(Choose(), "");
  EXPECT_TRUE(log.Has("zenity"));
  Gallery::Pretend("photo.png");
  EXPECT_EQ(Choose(), "photo.png");
}

TEST(GalleryTest, CanBeOpenedAgainIfThePhoneNeverAnswers) {
  base::MainThread::Adopt();
  Gallery::Pretend("photo.png");
  Gallery::Choose([](const std::string&) {});  // the answer stays in the queue
  EXPECT_TRUE(Gallery::IsBusy());
  engine::Clock::BeginFrame(4);
  EXPECT_FALSE(Gallery::IsBusy());
}
