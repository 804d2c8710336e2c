/*
 * Builds a jetty and a sailing boat at the shore of the first island and joins them in one mesh.
 * HarbourMesh walks from level 0 to the coast to find where the jetty starts, and places both
 * objects from there along the jetty's direction. The mesh is made at the first call and kept for
 * later ones.
 */
#include <array>

#include "scenes/home/sagamap/MapCoast.h"
#include "scenes/home/sagamap/MapPath.h"
#include "scenes/home/sagamap/MapSculptor.h"
#include "scenes/home/sagamap/SagaMapTemplates.h"

namespace scenes {
using base::Color;
using base::Rotation;
using base::Vec2;
using base::Vec3;

namespace {
const Rotation slant = Rotation::Yaw(-18);  // direction of the jetty
const Vec3 along = slant * -Vec3::Forward, aside = slant * Vec3::Right;

void AddJetty(MapSculptor& sculptor, Vec3 from) {
  for (int i = 0; i < 8; ++i) {
    const Vec3 at = from + along * (0.36f * static_cast<float>(i));
    sculptor.Stand({at, slant});
    sculptor.paint = {Color::Hex(i % 2 ? "E39A55" : "D98C48"), 0.1f};
    sculptor.AddBox({0, 0.03f, 0}, {0.61f, 0.04f, 0.13f}, 0);
    sculptor.ForSun([&] { sculptor.AddBox({0, 0.03f, 0}, {0.61f, 0.04f, 0.13f}, 0); });
    // Planks 1, 4 and 7 get a pair of posts, so the jetty's far end has one.
    if (i % 3 != 1) continue;
    sculptor.paint = {Color::Hex("A8683F"), 0.1f};
    for (const float side : {-0.6f, 0.6f}) {
      sculptor.Stand({at + aside * side});
      sculptor.AddTurned(std::array<Vec2, 3>{{{0.09f, -1.2f}, {0.09f, 0.28f}, {0, 0.33f}}}, 8);
    }
  }
}

// A horizontal line across the sail, from the mast. Higher lines are shorter, and the wind bends them.
std::vector<Vec3> SailAt(int stripe) {
  const float up = static_cast<float>(stripe) / 5;
  std::vector<Vec3> line;
  for (int i = 0; i <= 4; ++i) {
    const float out = static_cast<float>(i) / 4 * (1 - up);
    // The bulge is 0 at the mast and at the sail's outer edge and largest half-way: 0.225 on the
    // lowest line. At stripe 5 the line shrinks to a point, the tip of the sail.
    line.push_back({0.9f * out * (1 - up - out), 0.62f + 1.6f * up, 0.06f + 1.05f * out});
  }
  return line;
}

void AddBoat(MapSculptor& sculptor, Vec3 at) {
  const Rotation turn = Rotation::Yaw(62);
  constexpr Vec2 hull[] = {{0.3f, -0.25f}, {0.72f, -0.08f}, {0.94f, 0.22f}, {1, 0.40f}, {0.94f, 0.46f}, {0.86f, 0.42f}};
  constexpr Vec2 deck[] = {{0.88f, 0.30f}, {0, 0.30f}};
  constexpr Vec2 mast[] = {{0.05f, 0.2f}, {0.04f, 2.3f}, {0, 2.34f}};
  const auto build = [&] {
    // This scale turns the round hull and deck into a narrow oval. The second Stand drops it
    // again, so that mast and sail keep their measures.
    sculptor.Stand({at, turn, {0.52f, 1, 1.05f}});
    sculptor.AddTurned(hull, 22);
    sculptor.paint = {Color::Hex("E39A55"), 0.1f};
    sculptor.AddTurned(deck, 22);
    sculptor.Stand({at, turn});
    sculptor.paint = {Color::Hex("A8683F"), 0.1f};
    sculptor.AddTurned(mast, 8);
    for (int i = 0; i < 5; ++i) {
      const MapSculptor::Paint paint{Color::Hex(i % 2 ? "FFFFFF" : "FFB21E"), 0.3f};
      const MapSculptor::Line low{SailAt(i), paint}, high{SailAt(i + 1), paint};
      sculptor.AddSurface(std::array{low, high}, false);
      sculptor.AddSurface(std::array{high, low}, false);  // the back of the sail
    }
  };
  // The hull takes this paint, as `build` sets none before adding it.
  sculptor.paint = {Color::Hex("F8436F"), 0.5f};
  build();
  sculptor.ForSun(build);
}
}  // namespace

engine::Mesh& HarbourMesh() {
  static engine::Mesh& mesh = []() -> engine::Mesh& {
    const Vec3 first = PathAt(0);
    const MapCoast coast = GroundOf(0).coast;
    Vec3 edge = first;
    while (coast.Inside({edge.x, edge.z}) > 0.1f) edge += along * 0.1f;
    MapSculptor sculptor;
    AddJetty(sculptor, edge);
    AddBoat(sculptor, edge + along * 2.2f + aside * 1.7f + Vec3{0, -1.05f, 0});
    sculptor.LeaveOutBacks();
    return sculptor.Finish("harbour");
  }();
  return mesh;
}

}  // namespace scenes
