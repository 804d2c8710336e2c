// Restarts the game for a new player within the program. Nothing may remain of the former player: the new one finds and
// stores the same as on a new device.
#include <gtest/gtest.h>

#include "app/DrivenGame.h"
#include "app/LevelPlayer.h"
#include "app/Program.h"
#include "app/Seen.h"
#include "base/Errors.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/accounts/cloudsave/GameReboot.h"
#include "game/accounts/cloudsave/RestartRequired.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/home/mapchests/TrophiesRoadManager.h"
#include "game/home/startup/Preload.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/run/ball/PlayerScoreSystem.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/tower/Base.h"
#include "game/save/SaveData.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "game/world/ServiceLocator.h"
#include "game/world/state/WorldV3SaveFile.h"
#include "tests/engine/OwnProcess.h"

namespace {
using engine::Preferences;

// Runs the program on a new device, and returns the result of `play`.
std::string InProgram(const char* name, const std::function<std::string(app::DrivenGame&)>& play) {
  const auto game = [&play] {
    app::DrivenGame driven(app::StartGame);
    return play(driven);
  };
  return OwnProcess(OwnProcess::NewFolder(std::string("anew-") + name), game).Result();
}

void UntilFirstLevel(app::DrivenGame& game) {
  const auto waits = [] {
    const auto phases = game::FSMManager::Instance();
    return phases && phases->CurrentPhase == game::GamePhase::MAIN_MENU && Preferences::GetInt("currentMaxLevel") == 0;
  };
  for (int i = 0; i < 200 && !waits(); ++i) game.RunFrames(0.1);
  game.RunFrames(1);
}

std::string WhatOutlivesScenes() {
  return base::Format("level {} {} score {} first {} chest {} world {} {} exotic {} island {} {} break {}\n",
                      game::Base::currentLevel(), game::PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Get(),
                      game::PlayerScoreSystem::Total(), *game::LeaguesManager::SessionNumberOne,
                      *game::TrophiesRoadManager::IsFreeChest, *game::ServiceLocator::LastCompletedPercent,
                      game::WorldV3SaveFile::Get("WorldV3"), game::LevelChoice::IsExotic(),
                      game::PlayerInfo::Instance().currentTowerLevel, game::PlayerInfo::Instance().cashResource.amount,
                      game::LevelBreak::HasSeen(game::LevelBreak::Screen::Promotion));
}
void MakeItDirty() {
  game::LevelBreak::Note(game::LevelBreak::Screen::Promotion);
  game::LeaguesManager::SessionNumberOne = true;
  game::TrophiesRoadManager::IsFreeChest = true;
  game::ServiceLocator::LastCompletedPercent = 50;
  game::PlayerScoreSystem::SetTotal(99);
  game::WorldV3SaveFile::Set("WorldV3", "{}");
  game::LevelChoice::Choose(game::LevelType::BOSS);
  game::PlayerInfo::Instance().currentTowerLevel = 3;
  game::PlayerInfo::Instance().cashResource.Add(77);
}

std::string WhatThePlayerHas() {
  std::string all;
  game::SaveData::FlushLocal(true);
  for (const auto& section : game::SaveData::All()) {
    all += section->Name() + " " + section->ContentJson() + "\n";
    for (const std::string& key : section->PlayerPrefsKeys()) {
      if (Preferences::Has(key))
        all += "  " + key + " " + std::to_string(Preferences::GetInt(key)) + Preferences::GetText(key) + "\n";
    }
  }
  return all + WhatOutlivesScenes();
}

TEST(BeginAnew, ANewPlayerStartsWithTheSameDataAsOnANewDevice) {
  const std::string onNewDevice = InProgram("new", [](app::DrivenGame& game) {
    game.RunFrame();
    UntilFirstLevel(game);
    return WhatThePlayerHas();
  });
  const std::string afterAnother = InProgram("another", [](app::DrivenGame& game) {
    for (const char* key : {"currentMaxLevel", "currentLevel"}) Preferences::Set(key, 24);
    for (const char* key : {"currency", "SkinSelected", "Skin5Unlocked", "MissionOnboarded"}) Preferences::Set(key, 5);
    game.RunFrame();
    game.player.emplace(0.1f, 8.0f, 1);
    while (Preferences::GetInt("currentMaxLevel") < 26) {
      game.RunFrames(0.25);
      if (!app::TapWhatLeadsOn(game)) game.Tap({0.5f, 0.45f});
    }
    game.player.reset();
    MakeItDirty();
    game::PendingLocalReset::RequestWipe();
    game::GameReboot::Run(game::RestartReason::AccountDeleted);
    UntilFirstLevel(game);
    return WhatThePlayerHas();
  });
  EXPECT_TRUE(onNewDevice.starts_with("progress")) << onNewDevice;
  EXPECT_EQ(afterAnother, onNewDevice);
}

void BreakTheStart() {
  engine::Scenes().Add("Preload", [](engine::Scene&) -> base::Routine {
    co_await engine::Breathe();
    throw base::InvalidOperation("broken");
  });
}

// Without the restart, later progress would be lost.
TEST(BeginAnew, AFailedStartAsksThePlayerToRestartTheGame) {
  const std::string said = InProgram("broken", [](app::DrivenGame& game) {
    game.RunFrame();
    UntilFirstLevel(game);
    BreakTheStart();
    game::GameReboot::Run(game::RestartReason::AccountDeleted);
    game.RunFrames(5);
    return app::DescribeInterface();
  });
  EXPECT_NE(said.find("TO START FRESH"), std::string::npos) << said;
}

// Without the restart, the next player would continue with data of the former one.
TEST(BeginAnew, AFailedResetOfTheFormerPlayersDataAsksForARestart) {
  const std::string said = InProgram("unforgotten", [](app::DrivenGame& game) {
    game.RunFrame();
    UntilFirstLevel(game);
    engine::Scenes().Add("Preload", [](engine::Scene& scene) -> base::Routine {
      scene.AddObject("Preload").Add<game::Preload>().forgetLastPlayer = [] { throw base::InvalidOperation("broken"); };
      co_return;
    });
    game::GameReboot::Run(game::RestartReason::AccountDeleted);
    game.RunFrames(10);
    return app::DescribeInterface();
  });
  EXPECT_NE(said.find("TO START FRESH"), std::string::npos) << said;
}

TEST(BeginAnew, AFailureBeforeTheFirstHomeScreenRequiresARestart) {
  const std::string said = InProgram("early", [](app::DrivenGame& game) {
    game.RunFrame();
    BreakTheStart();
    game::GameReboot::Run(game::RestartReason::ProgressRestored);
    game.RunFrames(5);
    return std::string(game::RestartRequired::IsRequired() ? "asks for a restart" : "goes on");
  });
  EXPECT_EQ(said, "asks for a restart");
}

TEST(BeginAnew, AFailureWhileTheHomeScreenReloadsAsksForARestart) {
  const std::string said = InProgram("between", [](app::DrivenGame& game) {
    game.RunFrame();
    UntilFirstLevel(game);
    BreakTheStart();
    game::SceneLoader::Instance()->ReloadSagaMap(true);
    game::GameReboot::Run(game::RestartReason::ProgressRestored);
    game.RunFrames(10);
    return app::DescribeInterface();
  });
  EXPECT_NE(said.find("TO LOAD YOUR PROGRESS"), std::string::npos) << said;
}

TEST(BeginAnew, ARebootAtAnyFrameOfAStartLeadsToTheFirstLevel) {
  const std::string said = InProgram("often", [](app::DrivenGame& game) {
    const base::LogCapture log;
    game.RunFrame();
    UntilFirstLevel(game);
    for (int frames = 1; frames < 300; frames += 7) {
      game::GameReboot::Run(game::RestartReason::ProgressRestored);
      for (int frame = 0; frame < frames; ++frame) game.RunFrame();
    }
    UntilFirstLevel(game);
    const auto phases = game::FSMManager::Instance();
    const bool waits = phases && phases->CurrentPhase == game::GamePhase::MAIN_MENU;
    return (waits ? "waits for the player" : "hangs") + std::string(log.Has("Error:") ? log.text : "");
  });
  EXPECT_EQ(said, "waits for the player");
}

}  // namespace
