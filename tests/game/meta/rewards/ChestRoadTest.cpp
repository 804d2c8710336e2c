#include "game/meta/rewards/chests/ChestRoadManager.h"
#include "game/meta/rewards/chests/TrophiesRoadManager.h"
#include "game/meta/rewards/skins/SkinDatabase.h"
#include "tests/game/kits/KitTest.h"

namespace game {
namespace {

class ChestRoad : public KitTest {
 protected:
  ChestRoad() {
    SkinDatabase& skins = AddObject("Skins").Add<SkinDatabase>();
    skins.loadAssets = [] {
      SkinDatabase::Assets all;
      for (int id = 0; id < 2; ++id) {
        all.push_back(std::make_unique<SkinData>());
        all.back()->m_ID = id;
        all.back()->m_SkinType = id == 0 ? ESkinType::CURRENCY : ESkinType::TROPHYROAD;
      }
      return all;
    };
    ball_ = skins.GetSkinData(1);
  }
  SkinData* ball_;
};

TEST_F(ChestRoad, HoldsCoinsOnceThereAreNoBallsLeft) {
  EXPECT_FALSE(ChestRoadManager::IsCoinChest(40, false));
  EXPECT_FALSE(TrophiesRoadManager::EquipRewardSkin(ball_));
  ball_->Unlock();
  Preferences::Set("SagaMapFirstCoinChest", 40);
  struct Case {
    int level;
    bool claimed, hasCoins;
  };
  for (const Case& one : {Case{35, false, true}, Case{30, true, false}, Case{40, false, true}, Case{50, true, true}}) {
    EXPECT_EQ(ChestRoadManager::IsCoinChest(one.level, one.claimed), one.hasCoins) << one.level;
  }
  EXPECT_TRUE(TrophiesRoadManager::EquipRewardSkin(ball_));
  EXPECT_EQ(Preferences::GetInt("SkinSelected"), 1);
}

}  // namespace
}  // namespace game
