/*
 * Shows the fill screen for one country after a single frame and checks that the player owns more
 * currency as soon as Show returns.
 */
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Scene.h"
#include "game/meta/worldmap/WorldV3CountryFillScreen.h"
#include "game/save/CurrencyManager.h"
#include "scenes/worldmap/fill/FillScreen.h"

namespace game {
namespace {

TEST(FillScreen, PaysTheGiftInTheFrameThatStoresTheWayToIt) {
  MainThread::Adopt();
  Files::SetPlayerFolder(testing::TempDir() + "fillscreen");
  Preferences::DeleteAll();
  WorldV3CountryFillScreen& screen = scenes::AddFillScreen(Scenes::Active(), true);
  Loop::RunFrame(1.0 / 60);
  const auto owned = [] { return CurrencyManager::GetCurrency() + CurrencyManager::GetGem(); };
  // Coins and gems are added up, so the check holds whichever of the two the gift raises.
  const int before = owned();
  screen.Country = WorldV3Atlas::Find("FR");
  screen.Show(0.2f, 0.2f, 0.5f, false);
  EXPECT_GT(owned(), before);
  Loop::Quit();
}

}  // namespace
}  // namespace game
