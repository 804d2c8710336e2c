// The player, a late answer and the end of a level may all open different screens at the same moment.
#include <gtest/gtest.h>

#include <fstream>

#include "app/Driver.h"
#include "app/Program.h"
#include "base/Random.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "game/home/tabs/NavBarLegacyGenericButton.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/navbarandclouds/NavBarManager.h"

namespace {
using namespace game;

void PressAnyTab(base::Random& random) {
  const auto tabs = NavBarManager::Instance()->Object().FindAllBelow<NavBarLegacyGenericButton>();
  tabs[static_cast<std::size_t>(random.Below(static_cast<int>(tabs.size())))]->ButtonPressed();
}

void TakeAnyWay(SceneLoader& scenes, base::Random& random) {
  const Ref<GameManager> level = GameManager::Instance();
  switch (random.Below(10)) {
    case 0:
      return scenes.LoadSelectedLevel();
    case 1:
      return scenes.GoOnFromHome();
    case 2:
      return scenes.LoadTowerScene();
    case 3:
      return scenes.RemoveTowerScene();
    case 4:
      return scenes.LevelOver(true, false, true);
    case 5:
      return scenes.LevelOver(false, false, true);
    case 6:
      return level ? level->OnPlayClicked() : void();
    case 7:
      return level ? level->RestartGame() : void();
    default:
      return PressAnyTab(random);
  }
}

// Requests other screens for a minute, even while one is opening.
struct Wanderer {
  base::Random random;
  double next = 3;

  void OnFrame() {
    const double now = engine::Clock::RealTime();
    const Ref<SceneLoader> scenes = SceneLoader::Instance();
    if (now < next || now > 60 || !scenes || !NavBarManager::Instance()) return;
    next = now + random.Between(0.0f, random.Below(3) == 0 ? 4.0f : 0.6f);
    TakeAnyWay(*scenes, random);
  }
};

TEST(TheWholeGame, CanBeContinuedWhenSeveralScreensOpenAtOnce) {
  const std::string path = testing::TempDir() + "ways.play";
  for (int seed = 1; seed <= 100; ++seed) {
    std::ofstream(path) << "seed " << seed << "\nframes " << (seed % 2 == 0 ? 33 : 16)
                        << "\nset pref MasterPopupShowed int 1\nset pref currentMaxLevel int " << seed * 7 % 70
                        << "\nautoplay on\ntrouble 60\nautoplay off\nwin 180\n";
    Wanderer wanderer{base::Random(seed)};
    testing::internal::CaptureStderr();
    const auto wandering = engine::AppEvents::Frame.Add([&] { wanderer.OnFrame(); });
    const int result = app::Drive(path, app::StartGame);
    engine::AppEvents::Frame.Remove(wandering);
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_EQ(result, 0) << "seed " << seed << "\n" << log;
  }
}

}  // namespace
