/*
 * Checks how balls are named and which one counts as worn. The first test needs just a pretended
 * language and a skin, while the second sets up a player folder, empty preferences and a small
 * database of skins.
 */
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "scenes/run/ballskins/BallPictures.h"

TEST(BallPictures, ABallWithoutATranslationKeepsItsName) {
  engine::Device::Pretend("de", true);
  game::SkinData skin;
  for (const auto& [name, expected] : {std::pair("Mint Drop", "MINZTROPFEN"), std::pair("Deep Sea", "DEEP SEA")}) {
    skin.m_SkinName = name;
    EXPECT_EQ(scenes::NameInWords(skin), expected);
  }
}

TEST(BallPictures, AnUnknownSelectedBallIsShownAsTheFirstOne) {
  base::MainThread::Adopt();
  engine::Files::SetPlayerFolder(testing::TempDir() + "ballpictures");
  engine::Preferences::DeleteAll();
  // No SkinDatabase exists yet, so there is no skin to return.
  EXPECT_EQ(scenes::WornSkin(), nullptr);
  engine::Scenes::Active().AddObject("Skins").Add<game::SkinDatabase>().loadAssets = [] {
    game::SkinDatabase::Assets all;
    for (const int id : {0, 7}) all.emplace_back(std::make_unique<game::SkinData>())->m_ID = id;
    return all;
  };
  // Skin 7 exists and is returned as selected; 99 matches neither id, so the result falls back to
  // skin 0.
  for (const auto& [selected, worn] : {std::pair(7, 7), std::pair(99, 0)}) {
    engine::Preferences::Set("SkinSelected", selected);
    EXPECT_EQ(scenes::WornSkin()->m_ID, worn);
  }
  engine::Loop::Quit();
}
