#include <filesystem>

#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/run/flow/IWorldMap.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/rules/WorldV3SaveFile.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

// Must be the only test of this program that uses countries: a program reads them once.
TEST_F(KitTest, WithoutCountriesTheGameGoesOnAndKeepsThoseOfThePlayer) {
  const std::string folder = testing::TempDir() + "nocountries";
  std::filesystem::create_directories(folder + "/tables/world");
  Files::Write(folder + "/tables/world/countries.json", "{}");
  Files::SetAssetFolder(folder);
  const ConfigOverride on{VortelWorldMapConfig{.IsWorldMapEnabled = true, .worldMapUnlockLevel = 40}};
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 41);
  const std::string won = R"({"localPlayer":{"countries":["FR"]}})";
  WorldV3SaveFile::Set("WorldV3State", won);
  EXPECT_TRUE(IWorldMap::IsReached());

  const LogCapture log;
  GameObject& object = AddObject("World");
  object.Add<WorldV3SimulationController>();
  auto& world = object.Add<WorldV3Controller>();
  Run(0.02);
  EXPECT_FALSE(IWorldMap::IsReached()) << "the map of levels must be the home screen";
  world.OnGameEnd();
  world.OpenWorld({});
  Run(0.02);
  EXPECT_EQ(WorldV3SaveFile::Get("WorldV3State"), won);
  EXPECT_TRUE(log.Has("countries.json has no country"));
  IWorldMap::isBroken = false;
  Files::SetAssetFolder("assets");
}

}  // namespace
}  // namespace game
