#include "KitTest.h"
#include "game/common/helpers/PoolManager.h"

namespace game {
namespace {

class Pools : public KitTest {
 protected:
  static void SetUpTestSuite() {
    Templates().Add("Splat", [](GameObject&) {});
  }
  PoolManager& pools_ = AddObject("Pools").Add<PoolManager>();
  const Template splat_ = Template::Named("Splat");
};

TEST_F(Pools, LendObjectsAndTakeThemBack) {
  pools_.CreatePool("Splash", splat_, 1, false);
  const Ref<GameObject> first = pools_.GetInstance("Splash");
  const Ref<GameObject> second = pools_.GetInstance("Splash");
  EXPECT_TRUE(first->IsActiveInScene());
  EXPECT_TRUE(second->IsActiveInScene());
  EXPECT_NE(first, second);

  pools_.FreeInstance("Splash", *first);
  pools_.FreeInstance("Splash", *first);
  EXPECT_FALSE(first->IsActive());
  EXPECT_EQ(pools_.GetInstance("Splash"), first);
  EXPECT_NE(pools_.GetInstance("Splash"), first) << "an object that is freed twice must be lent only once";

  pools_.Object().SetActive(false);
  pools_.FreeAllPools();
  EXPECT_FALSE(second->IsActive()) << "FreeAllPools must also work while the manager is inactive";
  pools_.ReleaseAllPools();
  EXPECT_FALSE(second);
  EXPECT_FALSE(pools_.PoolExists("Splash"));
}

TEST_F(Pools, WithALimitReuseTheOldestObject) {
  pools_.CreatePool("Splash", splat_, 2, true);
  const Ref<GameObject> first = pools_.GetInstance("Splash");
  const Ref<GameObject> second = pools_.GetInstance("Splash");
  EXPECT_EQ(pools_.GetInstance("Splash"), first);
  EXPECT_EQ(pools_.GetInstance("Splash"), second);
}

// Splats are children of rings, and rings are destroyed during a run.
TEST_F(Pools, SurviveTheDestructionOfLentObjects) {
  pools_.CreatePool("Splash", splat_, 3, true);
  const Ref<GameObject> first = pools_.GetInstance("Splash");
  const Ref<GameObject> second = pools_.GetInstance("Splash");
  const Ref<GameObject> third = pools_.GetInstance("Splash");
  first->Destroy();
  EXPECT_EQ(pools_.GetInstance("Splash"), second);
  third->Destroy();
  pools_.FreePool("Splash");
  EXPECT_EQ(pools_.GetInstance("Splash"), second);
  pools_.FreePool("Splash");
  second->Destroy();
  EXPECT_FALSE(pools_.GetInstance("Splash"));
}

TEST_F(Pools, KeepReturnedObjectsWhileThePoolIsInactive) {
  pools_.CreatePool("Splash", splat_, 1, true);
  GameObject& managers = AddObject("Managers");
  pools_.Place().SetParent(managers.Place(), Transform::Keep::World);
  for (GameObject* sleeper : {&pools_.Object(), &managers}) {
    const Ref<GameObject> splat = pools_.GetInstance("Splash");
    ASSERT_TRUE(splat);
    GameObject& ring = AddObject("Ring");
    splat->Place().SetParent(ring.Place(), Transform::Keep::World);
    sleeper->SetActive(false);
    pools_.FreeInstance("Splash", *splat);
    ring.Destroy();
    sleeper->SetActive(true);
    EXPECT_TRUE(splat) << sleeper->Name();
  }
}

class ReturnsAsleep : public Component {
  void OnDisabled() override { PoolManager::Instance()->FreeInstance("Sparks", Object()); }
};

TEST_F(Pools, ReuseAnObjectThatReturnsItselfInOnDisabled) {
  Templates().Add("Sleepy spark", [](GameObject& object) { object.Add<ReturnsAsleep>(); });
  pools_.CreatePool("Sparks", Template::Named("Sleepy spark"), 2, true);
  const Ref<GameObject> first = pools_.GetInstance("Sparks");
  EXPECT_NE(pools_.GetInstance("Sparks"), first);
  EXPECT_EQ(pools_.GetInstance("Sparks"), first) << "the oldest free object must be reused first";
}

TEST_F(Pools, RefuseUnknownNames) {
  const LogCapture log;
  EXPECT_FALSE(pools_.GetInstance("Text"));
  EXPECT_TRUE(log.Has("There is no pool for the object Text ! can't return any object"));
  pools_.FreeInstance("Text", pools_.Object());
  EXPECT_TRUE(log.Has("There is no pool for the object Text ! can't free this object"));
  EXPECT_TRUE(pools_.Object().IsActive());
  pools_.CreatePool("Text", Template(), 5, false);
  EXPECT_TRUE(log.Has("There is no prefab for the pool Text"));
  EXPECT_FALSE(pools_.GetInstance("Text"));
  pools_.CreatePool("Text", splat_, 5, false);
  EXPECT_TRUE(log.Has("A pool already exists for the object Text"));
}

TEST_F(Pools, AreCreatedByAPoolGenerator) {
  PoolGenerator& generator = AddObject("Generator").Add<PoolGenerator>();
  generator.poolingObjects = {{.m_ID = "Splash", .count = 1, .prefab = splat_}};
  generator.isLimited = true;
  Run(0.01);
  EXPECT_TRUE(pools_.GetInstance("Splash"));
}

}  // namespace
}  // namespace game
