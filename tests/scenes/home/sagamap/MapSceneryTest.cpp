#include "engine/render/Camera.h"
#include "game/home/sagamap/SagaMapLevelObject.h"
#include "game/home/sagamap/SagaMapView.h"
#include "scenes/home/sagamap/MapPath.h"
#include "scenes/home/sagamap/MapScenery.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {

// The map has objects for only ten levels, but the path behind them must not be empty.
TEST_F(KitTest, LevelsFarBehindThePlayerStillHaveStones) {
  AddObject("Camera").Add<Camera>();
  GameObject& map = AddObject("Map");
  SagaMapLevelObject& first = map.AddChild("Level").Add<SagaMapLevelObject>();
  first.levelObjectNumber = 3;
  map.Add<SagaMapView>().allLevelObject = {first};
  map.Add<scenes::MapScenery>();
  std::vector<float> stones;
  for (const Transform* child : map.Place().Children()) {
    if (child->Object().Name() == "Stone" && child->Object().IsActive()) stones.push_back(child->Position().z);
  }
  using scenes::levelSpacing;
  EXPECT_THAT(stones, testing::ElementsAre(2 * levelSpacing, levelSpacing, 0))
      << "there must be no stones before the first level";
}

}  // namespace game
