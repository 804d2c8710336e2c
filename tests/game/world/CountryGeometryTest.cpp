// Shapes and edges of countries.
#include <gtest/gtest.h>

#include "game/common/Game.h"
#include "game/world/country/WorldV3CountryTextureModel.h"
#include "game/world/map/Triangulator.h"
#include "game/world/map/WorldV3Outlines.h"
#include "game/world/state/WorldV3CountryModel.h"

namespace game {
namespace {

using Ring = std::vector<Vec2>;

float SignedArea(const Ring& ring, const std::vector<int>& triangles, bool& areClockwise) {
  float sum = 0;
  const auto corner = [&](std::size_t i) { return ring[static_cast<std::size_t>(triangles[i])]; };
  for (std::size_t i = 0; i < triangles.size(); i += 3) {
    const float area = Triangulator(Ring{corner(i), corner(i + 1), corner(i + 2)}).Area();
    areClockwise &= area < 0;
    sum += area;
  }
  return sum;
}

TEST(Triangulator, CoversPolygonsWithClockwiseTriangles) {
  const std::vector<Ring> rings = {
      {{0, 0}, {1, 0}, {1, 1}, {0, 1}},
      {{0, 0}, {4, 0}, {4, 3}, {3, 3}, {3, 1}, {1, 1}, {1, 3}, {0, 3}},  // a deep bay
      {{0, 0}, {1, 0}, {2, 0}, {2, 2}, {1, 2}, {0, 2}},                  // points on its sides
      {{0, 0}, {4e-4f, 0}, {4e-4f, 3e-4f}, {2e-4f, 1e-4f}, {0, 3e-4f}},  // a tiny polygon
  };
  for (Ring ring : rings) {
    const float area = Triangulator(ring).Area();
    for (int direction = 0; direction < 2; ++direction) {
      bool areClockwise = true;
      EXPECT_FLOAT_EQ(SignedArea(ring, Triangulator(ring).Triangulate(), areClockwise), -std::abs(area));
      EXPECT_TRUE(areClockwise);
      std::ranges::reverse(ring);
    }
  }
}

TEST(Triangulator, ReturnsTrianglesInAFixedOrder) {
  Ring bay = {{0, 0}, {4, 0}, {4, 3}, {3, 3}, {3, 1}, {1, 1}, {1, 3}, {0, 3}};
  EXPECT_EQ(Triangulator(bay).Triangulate(), (std::vector<int>{0, 5, 4, 4, 1, 0, 0, 7, 5, 4, 3, 1, 7, 6, 5, 3, 2, 1}));
  std::ranges::reverse(bay);
  EXPECT_EQ(Triangulator(bay).Triangulate(), (std::vector<int>{7, 2, 3, 3, 6, 7, 7, 0, 2, 3, 4, 6, 0, 1, 2, 4, 5, 6}));
}

TEST(Triangulator, CoversEachCountry) {
  for (const auto detail : {WorldV3Outlines::Detail::Far, WorldV3Outlines::Detail::Near}) {
    for (const WorldV3Outlines::Outline& outline : WorldV3Outlines::Of(detail).All()) {
      for (const Ring& land : outline.lands) {
        bool areClockwise = true;
        const float area = std::abs(Triangulator(land).Area());
        EXPECT_NEAR(-SignedArea(land, Triangulator(land).Triangulate(), areClockwise), area, area * 0.05f)
            << outline.country->code;
      }
    }
  }
}

TEST(WorldV3Outlines, FlagsStandOnTheLandOfTheirCountry) {
  for (const WorldV3Outlines::Outline& outline : WorldV3Outlines::Of(WorldV3Outlines::Detail::Far).All()) {
    const WorldV3CountryModel& country = *outline.country;
    EXPECT_TRUE(country.isTiny || outline.Contains(WorldV3Outlines::OnMap(country.position))) << country.code;
  }
}

TEST(Triangulator, EndsForInvalidPolygons) {
  for (const Ring& ring : {Ring{}, Ring{{0, 0}, {1, 1}, {2, 2}}}) {
    EXPECT_TRUE(Triangulator(ring).Triangulate().empty());
  }
  EXPECT_EQ(Triangulator(Ring{{1, 1}}).Triangulate(), std::vector<int>(3));
  const Ring crossed = {{0, 0}, {2, 2}, {2, 0}, {0, 2}};
  EXPECT_LE(Triangulator(crossed).Triangulate().size(), 6u);
}

TEST(WorldV3CountryTextureModel, FollowsTheEdgesOfAPicture) {
  std::vector<float> alpha(8 * 8);
  const auto fill = [&](int x, int from, int to) {
    for (int y = from; y <= to; ++y) alpha[static_cast<std::size_t>(x + y * 8)] = 1;
  };
  fill(2, 1, 3);
  fill(5, 5, 6);
  const WorldV3CountryTextureModel top(8, 8, alpha, WorldV3CountryTextureModel::Direction::Up);
  const WorldV3CountryTextureModel bottom(8, 8, alpha, WorldV3CountryTextureModel::Direction::Down);
  EXPECT_EQ(top.Points(), (std::vector<float>{3, 3, 3, 3, 3, 6, 6, 6}));
  EXPECT_EQ(bottom.Points(), (std::vector<float>{1, 1, 1, 1, 1, 5, 5, 5}));
  EXPECT_EQ(top.VisualOffsets(), (Vec2{2 / 8.0f, 5 / 8.0f}));
  EXPECT_EQ(top.CalculateCenterPositions()[2], 3);
  EXPECT_EQ(top.CalculateCenterPositions()[5], 5);
  EXPECT_EQ(top.GetPointAtFraction(2), 6);

  const WorldV3CountryTextureModel nothing(8, 8, {}, WorldV3CountryTextureModel::Direction::Up);
  EXPECT_EQ(nothing.VisualOffsets(), (Vec2{0, 1}));
  EXPECT_EQ(nothing.GetPointAtFraction(0.5f), -1);
}

// On the home screen, the player sees only these lands.
TEST(WorldV3Outlines, NoCountryConsistsOfSpecks) {
  for (const WorldV3Outlines::Outline& outline : WorldV3Outlines::Of(WorldV3Outlines::Detail::Near).All()) {
    float area = 0;
    for (const auto& land : outline.MainLands()) area += std::abs(Triangulator(land).Area());
    const Vec2 size = outline.MainBox().Size();
    EXPECT_GT(area, 0.15f * size.x * size.y) << outline.country->code;
  }
}

}  // namespace
}  // namespace game
