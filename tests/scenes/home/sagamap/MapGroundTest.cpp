// The ground of the map.
#include <gtest/gtest.h>

#include "scenes/home/sagamap/MapCoast.h"
#include "scenes/home/sagamap/MapIslands.h"
#include "scenes/home/sagamap/MapPath.h"

using namespace scenes;
using base::Vec2;
using base::Vec3;

// Each level and what comes beside it stand on an island with some grass around; islands leave water between them.
TEST(MapGround, HoldsEveryLevelOnAnIsland) {
  int next = 0;
  for (int island = 0; island < 12; ++island) {
    const MapGround ground = GroundOf(island);
    ASSERT_EQ(ground.firstLevel, next);
    for (; next < ground.firstLevel + ground.levels; ++next) {
      for (const Vec3 place : {PathAt(static_cast<float>(next)), BesideLevel(next)}) {
        EXPECT_GT(ground.coast.Inside({place.x, place.z}), 0.85f) << "level " << next;
      }
    }
    EXPECT_FALSE(ground.coast.Touches(GroundOf(island + 1).coast, 0.2f))
        << "island " << island << " touches the next island";
  }
}

TEST(MapGround, IslandsAreFoundAlongThePath) {
  for (int island = 0; island < 20; ++island) {
    EXPECT_EQ(IslandAt(IslandCoast(island) + 0.1f), island);
    const engine::Mesh& mesh = IslandMesh(island);
    const float middle = IslandStart(island) + (mesh.Ends()[0].z + mesh.Ends()[1].z) / 2;
    EXPECT_NEAR(middle, GroundOf(island).coast.middle.y, 3) << "island " << island;
  }
  EXPECT_EQ(IslandAt(-50), 0);
}
