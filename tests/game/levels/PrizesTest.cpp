#include <gtest/gtest.h>

#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/Prizes.h"

namespace game {
namespace {

TEST(Prizes, GrowWithThePlayerUpToALimit) {
  const auto at = [](int level) {
    engine::Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, level);
    return Prizes::Grown(100);
  };
  EXPECT_EQ(at(0), 100);
  EXPECT_EQ(at(49), 100);
  const int later = at(300), latest = at(100'000);
  EXPECT_GT(later, 150);
  EXPECT_GE(latest, later);
  EXPECT_LE(latest, 500);
  EXPECT_GT(Prizes::Boss(), Prizes::Bonus());
}

}  // namespace
}  // namespace game
