// A ball from a chest that the player gets only after watching a video.
#include <gtest/gtest.h>

#include "app/DrivenGame.h"
#include "app/Program.h"
#include "app/Seen.h"
#include "engine/platform/Preferences.h"
#include "game/home/mapchests/TrophiesRoadManager.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "tests/engine/OwnProcess.h"

namespace {
using namespace game;

std::string Describe(const SkinData& ball) {
  return std::string(ball.isUnlocked ? "his" : "locked") + (app::FindSeen("Equip") ? ", Equip" : "") +
         (app::FindSeen("Next") ? ", Next" : "");
}

std::string WatchForIt() {
  Preferences::Set("MasterPopupShowed", 1);
  Preferences::Set("currentMaxLevel", 3);
  app::DrivenGame run(app::StartGame);
  run.RunFrames(20, [] { return app::FindSeen("Play").has_value(); });
  run.RunFrames(2);
  TrophiesRoadManager& road = *TrophiesRoadManager::Instance();
  if (!road.ShowChestPopup()) return "no chest";
  run.RunFrames(1);
  SkinData& ball = *SkinDatabase::Instance()->GetLockedSkinDataByType(ESkinType::TROPHYROAD).front();
  road.UnlockSkin(ball, false);
  run.RunFrames(4);
  const std::string before = Describe(ball);
  road.UnlockShowedSkinRV();
  run.RunFrames(20, [&] { return ball.isUnlocked; });
  run.RunFrames(1);
  return before + "; " + Describe(ball);
}

TEST(HeldBall, IsUnlockedOnlyAfterTheRewardedVideo) {
  EXPECT_EQ(OwnProcess(OwnProcess::NewFolder("held"), WatchForIt).Result(), "locked, Next; his, Equip, Next");
}
}  // namespace
