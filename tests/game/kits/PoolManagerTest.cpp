#include "KitTest.h"
#include "game/kits/PoolManager.h"

namespace game {
namespace {

class Pools : public KitTest {
 protected:
  static void SetUpTestSuite() {
    Templates().Add("Splat", [](GameObject&) {});
  }
  PoolManager& pools = AddObject("Pools").Add<PoolManager>();
  const Template splat = Template::Named("Splat");
};

TEST_F(Pools, LendAndTakeBack) {
  pools.CreatePool("Splash", splat, 1, false);
  const Ref<GameObject> first = pools.GetInstance("Splash");
  const Ref<GameObject> second = pools.GetInstance("Splash");
  EXPECT_TRUE(first->IsActiveInScene());
  EXPECT_TRUE(second->IsActiveInScene());
  EXPECT_NE(first, second);

  pools.FreeInstance("Splash", *first);
  pools.FreeInstance("Splash", *first);
  EXPECT_FALSE(first->IsActive());
  EXPECT_EQ(pools.GetInstance("Splash"), first);
  EXPECT_NE(pools.GetInstance("Splash"), first) << "it was free once only";

  pools.FreeAllPools();
  EXPECT_FALSE(second->IsActive());
  pools.ReleaseAllPools();
  EXPECT_FALSE(second);
  EXPECT_FALSE(pools.PoolExists("Splash"));
}

TEST_F(Pools, WithALimitTakeTheOldest) {
  pools.CreatePool("Splash", splat, 2, true);
  const Ref<GameObject> first = pools.GetInstance("Splash");
  const Ref<GameObject> second = pools.GetInstance("Splash");
  EXPECT_EQ(pools.GetInstance("Splash"), first);
  EXPECT_EQ(pools.GetInstance("Splash"), second);
}

// Splats ride on rings, and rings are destroyed.
TEST_F(Pools, SurviveTheDestructionOfWhatTheyLent) {
  pools.CreatePool("Splash", splat, 3, true);
  const Ref<GameObject> first = pools.GetInstance("Splash");
  const Ref<GameObject> second = pools.GetInstance("Splash");
  const Ref<GameObject> third = pools.GetInstance("Splash");
  first->Destroy();
  EXPECT_EQ(pools.GetInstance("Splash"), second);
  third->Destroy();
  pools.FreePool("Splash");
  EXPECT_EQ(pools.GetInstance("Splash"), second);
  pools.FreePool("Splash");
  second->Destroy();
  EXPECT_FALSE(pools.GetInstance("Splash"));
}

TEST_F(Pools, RefuseUnknownNames) {
  const LogCapture log;
  EXPECT_FALSE(pools.GetInstance("Text"));
  EXPECT_TRUE(log.Has("There is no pool for the object Text ! can't return any object"));
  pools.FreeInstance("Text", pools.Object());
  EXPECT_TRUE(log.Has("There is no pool for the object Text ! can't free this object"));
  EXPECT_TRUE(pools.Object().IsActive());
  pools.CreatePool("Text", Template(), 5, false);
  EXPECT_TRUE(log.Has("There is no prefab for the pool Text"));
  EXPECT_FALSE(pools.GetInstance("Text"));
  pools.CreatePool("Text", splat, 5, false);
  EXPECT_TRUE(log.Has("A pool already exists for the object Text"));
}

TEST_F(Pools, AreMadeByAGenerator) {
  PoolGenerator& generator = AddObject("Generator").Add<PoolGenerator>();
  generator.m_PoolingObjects = {{.m_ID = "Splash", .m_Count = 1, .m_Prefab = splat}};
  generator.m_isLimited = true;
  Run(0.01);
  EXPECT_TRUE(pools.GetInstance("Splash"));
}

}  // namespace
}  // namespace game
