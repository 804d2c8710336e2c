/*
 * Builds clouds as meshes of overlapping puffs. AddCloud scatters the puffs, and Make sorts them
 * once and turns each into a square. The four corners share one position; their directions and the
 * puff's radius are in other vertex fields, so the material has to spread the square. Fixed seeds
 * keep the shapes the same, and each mesh is built once.
 */
#include "scenes/home/sagamap/MapClouds.h"

#include "base/Random.h"

namespace scenes {
using base::Vec3;

namespace {
struct Puff {
  Vec3 middle;
  float radius;
};

// `aside` runs from -1 to 1. The middle puff has height 1 and a radius near `size`, the outer ones
// height 0 and about 0.45 of it, so the cloud thins out at its ends.
void AddCloud(std::vector<Puff>& puffs, base::Random& random, Vec3 at, float size) {
  for (int i = 0; i < 7; ++i) {
    const float aside = static_cast<float>(i) / 3 - 1, height = 1 - aside * aside;
    const Vec3 place{aside * 1.9f, random.Between(-0.1f, 0.1f) + height * 0.25f, random.Between(-0.3f, 0.3f)};
    puffs.push_back({at + place * size, size * (0.45f + 0.55f * height) * random.Between(0.85f, 1.1f)});
  }
}

engine::Mesh& Make(const char* name, std::vector<Puff> puffs) {
  // Near puffs are painted last, and cover the puffs behind them.
  const auto depth = [](const Puff& puff) { return puff.middle.z * 0.68f - puff.middle.y * 0.73f; };
  // The weights in `depth` are about the cosine and sine of 47 degrees, the tilt of the map
  // camera, so this order suits only that view.
  std::sort(puffs.begin(), puffs.end(), [&](const Puff& a, const Puff& b) { return depth(a) > depth(b); });
  engine::Mesh& mesh = engine::Mesh::Create(name);
  mesh.parts.resize(1);
  for (const Puff& puff : puffs) {
    const int first = static_cast<int>(mesh.vertices.size());
    for (const float y : {-1.0f, 1.0f}) {
      for (const float x : {-1.0f, 1.0f}) {
        mesh.vertices.push_back({puff.middle, Vec3::Up, {x, y}, {puff.radius, 0, 0, 1}});
      }
    }
    mesh.parts[0].insert(mesh.parts[0].end(), {first, first + 2, first + 1, first + 1, first + 2, first + 3});
  }
  // Without them, the bounds would end at the middles of the puffs. No triangle uses them.
  for (const Puff& puff : puffs) {  // these vertices only give the mesh the bounds of the visible puffs
    for (const float x : {-1.0f, 1.0f})
      mesh.vertices.push_back({puff.middle + Vec3{x * puff.radius, 0, 0}, {}, {}, {}});
  }
  mesh.Upload();
  return mesh;
}
}  // namespace

engine::Mesh& CloudMesh() {
  static engine::Mesh& mesh = []() -> engine::Mesh& {
    std::vector<Puff> puffs;
    base::Random random(5);
    AddCloud(puffs, random, {}, 0.9f);
    return Make("cloud", puffs);
  }();
  return mesh;
}

engine::Mesh& HorizonClouds() {
  static engine::Mesh& mesh = []() -> engine::Mesh& {
    std::vector<Puff> puffs;
    base::Random random(8);
    AddCloud(puffs, random, {-6.4f, 2.2f, -3.5f}, 1.3f);
    AddCloud(puffs, random, {6.2f, 2.0f, -4.0f}, 1.3f);
    AddCloud(puffs, random, {0, 2.4f, -1.0f}, 1.6f);
    AddCloud(puffs, random, {-8.0f, 2.4f, 0}, 1.8f);
    AddCloud(puffs, random, {8.5f, 2.2f, 0}, 1.8f);
    for (int row = 0; row < 6; ++row) {  // enough rows to hide everything behind them
      const float back = static_cast<float>(row), size = 1.7f + 0.25f * back;
      for (int i = -3; i <= 3; ++i) {
        // Odd rows shift by half a step to cover gaps in the row before: row 1 has size 1.95,
        // steps of 5.85 and a shift of 2.925.
        const float x = (static_cast<float>(i) + 0.5f * static_cast<float>(row % 2)) * 3 * size;
        AddCloud(puffs, random, {x, 2.6f, 2.5f + back * (2.2f + 0.3f * back)}, size * random.Between(1.0f, 1.2f));
      }
    }
    return Make("horizon", puffs);
  }();
  return mesh;
}

}  // namespace scenes
