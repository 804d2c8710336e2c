#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Log.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/render/Gl.h"
#include "engine/render/Skins.h"
#include "game/common/helpers/Table.h"
#include "game/home/ballshop/SkinBuyButtons.h"
#include "game/save/sections/SkinsData.h"
#include "scenes/Authored.h"
#include "scenes/run/ball/BallSkins.h"

namespace {
struct PriceTable {
  std::vector<game::CurrencyData> prices;
  static const base::Record& Fields();
};
RECORD_FIELDS(PriceTable, prices)
}  // namespace

// Parts of the pattern without a paint are black.
TEST(Balls, HaveAPaintForEachPartOfTheirPattern) {
  const base::LogCapture log;  // contains errors about pictures of the wrong size
  for (const engine::Skin& ball : engine::Skin::All()) {
    const std::string pattern = ball.ReadPattern().bytes;
    std::size_t paints = 1;  // the first paint is below all others
    for (std::size_t i = 0; i < pattern.size(); ++i) {
      if (pattern[i] != 0) paints = std::max(paints, i % 4 + 2);
    }
    EXPECT_GE(ball.paints.size(), paints)
        << ball.name << ": the pattern has more parts than the ball has paints, see tools/assets/README.md";
  }
  EXPECT_EQ(log.text, "");
}

// Checks what is easily forgotten in a new ball.
TEST(Balls, AreComplete) {
  engine::Files::SetPlayerFolder(testing::TempDir() + "balls");
  const base::LogCapture log;  // contains errors about missing looks, trails and pictures
  scenes::AddAll();
  const game::SkinDatabase::Assets balls = scenes::LoadSkins();
  EXPECT_EQ(log.text, "");
  EXPECT_EQ(balls.size(), engine::Skin::All().size()) << "each ball in skins.json needs an entry in tables/skins.json";
  const std::vector<std::string> saved = game::SkinsData().PlayerPrefsKeys();
  for (const auto& ball : balls) {
    EXPECT_THAT(saved, testing::Contains(game::SkinsData::UnlockedKey(ball->m_ID)))
        << ball->m_SkinName
        << ": SkinsData must list this ball, otherwise the ball does not follow the player to another device";
  }
  engine::Loop::Quit();
}

// Each bought ball raises the prices of both pages. A player who begins with the wrong page must not pay much more.
TEST(Balls, CostAboutTheSameInAnyOrder) {
  const std::vector<game::CurrencyData>& pages = game::ReadTable<PriceTable>("tables/skins.json").prices;
  ASSERT_EQ(pages.size(), 2u);
  constexpr int balls[] = {16, 8};  // on each page
  const auto total = [&](std::size_t first) {
    double coins = 0;
    for (int bought = 0; bought < balls[0] + balls[1]; ++bought)
      coins += pages[bought < balls[first] ? first : 1 - first].PriceAfter(bought);
    return coins;
  };
  EXPECT_NEAR(total(0) / total(1), 1, 0.2);
}
