// Everything that the game has stored after five levels, with one damaged byte at each start.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>

#include "app/DrivenGame.h"
#include "app/LevelPlayer.h"
#include "app/Program.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "game/save/CurrencyManager.h"
#include "game/save/SaveData.h"
#include "game/save/sections/SaveDataBase.h"
#include "tests/engine/OwnProcess.h"
#include "tests/engine/platform/FailingDisk.h"

namespace {
namespace fs = std::filesystem;
using engine::Preferences;

std::string Start(const std::string& folder, const std::function<std::string()>& game) {
  return OwnProcess(folder, game).Result();
}

std::string WinFiveLevels() {
  app::DrivenGame game(app::StartGame);
  game.RunFrame();
  game.player.emplace(0.1f, 8.0f, 1);
  while (Preferences::GetInt("currentMaxLevel") < 5) {
    game.RunFrames(0.25);
    if (!app::TapWhatLeadsOn(game)) game.Tap({0.5f, 0.45f});
  }
  game.End();
  return "";
}

std::string WhatThePlayerHas() {
  std::string all = std::to_string(game::CurrencyManager::GetCurrency()) + " coins\n";
  for (const auto& section : game::SaveData::All()) {
    for (const std::string& key : section->PlayerPrefsKeys()) {
      if (!Preferences::Has(key)) continue;
      all += key + " " + std::to_string(Preferences::GetInt(key)) + Preferences::GetText(key) + "\n";
    }
  }
  return all + Preferences::GetText("MORVIK_ANALYTICS_USER_IDENTIFIER");
}

// The player's folder, undamaged and with damage.
class Stored {
 public:
  explicit Stored(const std::string& folder) {
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
      if (entry.is_regular_file()) files_[entry.path()] = engine::Files::Read(entry.path());
    }
  }
  // Damages one byte after the other, each in two ways, and calls `check`. Returns the first place where it fails.
  std::string DamageEach(const std::string& part, std::size_t step, const std::function<bool()>& check) const {
    for (const auto& [path, content] : files_) {
      if (path.find(part) == std::string::npos) continue;
      for (std::size_t at = 0; at < content.size(); at += step) {
        for (const int change : {0x01, 0xFF}) {
          std::string damaged = content;
          damaged[at] = static_cast<char>(damaged[at] ^ change);
          std::ofstream(path, std::ios::binary) << damaged;
          if (!check()) return path + ", byte " + std::to_string(at);
          Restore();
        }
      }
    }
    return "";
  }

 private:
  void Restore() const {
    for (const auto& [path, content] : files_) {
      if (!fs::exists(path) || engine::Files::Read(path) != content) std::ofstream(path, std::ios::binary) << content;
    }
  }
  std::map<std::string, std::string> files_;
};

TEST(TheWholeGame, ADamagedByteInAStoredFileLosesNothing) {
  const std::string folder = OwnProcess::NewFolder("damaged");
  ASSERT_EQ(Start(folder, WinFiveLevels), "");
  const std::string all = Start(folder, WhatThePlayerHas);
  ASSERT_NE(all.find("currentMaxLevel 5"), std::string::npos) << all;
  const Stored stored(folder);
  const auto inOneStart = [&] {
    return stored.DamageEach("/SaveData/", 1, [&] {
      game::SaveData::Unload();
      return WhatThePlayerHas() == all;
    });
  };
  EXPECT_EQ(Start(folder, inOneStart), "");
  const auto startAgain = [&] { return Start(folder, WhatThePlayerHas) == all; };
  EXPECT_EQ(stored.DamageEach("/preferences", 3, startAgain), "");
}

}  // namespace
