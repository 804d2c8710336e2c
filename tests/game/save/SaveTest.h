#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "game/common/Game.h"
#include "game/save/SaveData.h"

namespace game {

// Starts each test as a new installation whose clock says 600.
class SaveTest : public testing::Test {
 protected:
  SaveTest() {
    MainThread::Adopt();
    std::filesystem::remove_all(Folder());
    Files::SetPlayerFolder(testing::TempDir() + "save");
    SaveData::Unload();
    SaveData::SetDirectory(Folder());
    SaveData::TimeSource = [this] { return now; };
    Preferences::DeleteAll();
  }
  ~SaveTest() override {
    SaveData::Unload();
    SaveData::TimeSource = SaveData::DeviceTime;
  }

  static void Load() {
    SaveData::Load();
    SaveData::FlushLocal(false);
  }
  static std::string Folder() { return testing::TempDir() + "save/sections"; }
  static std::string PathOf(const std::string& section) { return Folder() + "/" + section + ".json"; }
  static std::string FileOf(const std::string& section) { return Files::Read(PathOf(section)); }

  std::int64_t now = 600;
};

}  // namespace game
