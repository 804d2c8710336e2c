/*
 * Checks that a ball's name is shown translated where a German text exists, and otherwise as its
 * own name in capitals.
 */
#include <gtest/gtest.h>

#include "engine/platform/Device.h"
#include "scenes/skins/SkinCells.h"

TEST(SkinCells, ABallWithoutATranslationKeepsItsName) {
  engine::Device::Pretend("de", true);
  game::SkinData skin;
  for (const auto& [name, expected] : {std::pair("Mint Drop", "MINZTROPFEN"), std::pair("Deep Sea", "DEEP SEA")}) {
    skin.m_SkinName = name;
    EXPECT_EQ(scenes::NameInWords(skin), expected);
  }
}
