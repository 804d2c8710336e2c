#include "engine/platform/Clock.h"
#include "game/levels/LevelManager.h"
#include "game/meta/saga/LifeSystemManager.h"
#include "game/meta/saga/LifeSystemView.h"
#include "tests/game/kits/KitTest.h"

namespace game {
namespace {

class Lives : public KitTest {
 protected:
  ~Lives() override { Clock::SetTimeScale(1); }
};

TEST_F(Lives, BreakHeartByHeart) {
  LifeSystemManager& lives = AddObject("Lives").Add<LifeSystemManager>();
  std::vector<bool> survives;
  for (int hit = 0; hit < 3; ++hit) {
    survives.push_back(lives.HasLife());
    lives.UseLife(lives.HasLife());
  }
  EXPECT_THAT(survives, testing::ElementsAre(true, true, false));
  lives.ResetForNewLevel();
  EXPECT_EQ(lives.GetLives(), 3);
  EXPECT_FALSE(lives.IsEnabled());  // ordinary levels have none
}

TEST_F(Lives, GiveTheTimeBackWhenTheSceneGoes) {
  GameObject& object = AddObject("View");
  object.SetActive(false);
  LifeSystemView& view = object.Add<LifeSystemView>();
  view.groupUI = object.AddChild("Hearts");
  for (int i = 0; i < 3; ++i) view.hearts.push_back(view.groupUI->AddChild("Heart").Place());
  object.SetActive(true);
  view.groupUI->SetActive(true);
  LifeSystemManager::OnLifeUsed.Raise(2);
  Run(0.2);
  EXPECT_LT(Clock::TimeScale(), 0.95f);
  object.Destroy();
  EXPECT_EQ(Clock::TimeScale(), 1);
}

}  // namespace
}  // namespace game
