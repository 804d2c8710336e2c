#include <gtest/gtest.h>

#include "game/common/helpers/OfPlayer.h"

namespace game {
namespace {

TEST(OfPlayer, TheNextPlayerBeginsWithTheFirstValue) {
  OfPlayer<int> lastLevel = -1, rewards = 3;
  lastLevel = 7;
  *rewards += 2;
  EXPECT_EQ(*lastLevel, 7);
  EXPECT_EQ(*rewards, 5);
  PlayerTurn::Next();
  *rewards += 2;
  EXPECT_EQ(*rewards, 5) << "a change must begin with the first value, too";
  EXPECT_EQ(*lastLevel, -1);
}

}  // namespace
}  // namespace game
