#include "scenes/home/sagamap/MapScenery.h"

#include <numbers>
#include <utility>

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rect.h"
#include "game/home/sagamap/SagaMapLevelObject.h"
#include "game/home/sagamap/SagaMapView.h"
#include "scenes/home/sagamap/MapClouds.h"
#include "scenes/home/sagamap/MapIslands.h"
#include "scenes/home/sagamap/MapPath.h"
#include "scenes/home/sagamap/MapSigns.h"
#include "scenes/home/sagamap/MapTokens.h"
#include "scenes/home/sagamap/SagaMapTemplates.h"

namespace scenes {
using base::Color;
using base::Vec3;
using engine::Camera;
using engine::Material;
using engine::Mesh;
using engine::Renderer;

namespace {
// Colours of the plants. They change every ten levels, gradually from island to island.
struct Season {
  const char* grass[4];
  const char *leaves, *blossoms;
  const char* light;  // on the grass of inlays
};
constexpr Season seasons[] = {
    {{"86DE5E", "A0E45C", "74D97E", "92E060"}, "4FC06A", "FFB3CF", "FFFF8C"},  // early spring
    {{"6FD88A", "8FDF62", "62D59A", "7FDB6A"}, "35B779", "FF8FB4", "FFFF8C"},  // spring
    {{"C9E265", "F2D35E", "B5DC6C", "E8C95A"}, "F08A3C", "F2574E", "FFFF8C"},  // autumn
    {{"D6E86E", "E6E46A", "C6E070", "DDEB78"}, "4FBF5C", "FFB21E", "FFFFB0"},  // summer
    {{"7FE0C4", "8FE3A6", "6ED6CF", "9BE6B0"}, "1FA8A0", "FFD25A", "F0FFC8"},  // lagoon
    {{"D0A6F5", "B9A8FA", "DDAAF0", "C3B0FF"}, "8A62E0", "FF9CCB", "FFF0FF"},  // lavender
    {{"DCEEFF", "D2E8FF", "E4F2FF", "D8EBFF"}, "5FB8D8", "9FD8F5", "FFFFFF"},  // winter
    {{"FFBCD8", "FFAECD", "FFC8DC", "FFB6D5"}, "FF6FA5", "FFF4FA", "FFFFF0"},  // cherry blossoms
};

void Tint(Renderer& land, int island, bool isPassed) {
  const Season& season = seasons[static_cast<std::size_t>(island / 4) % std::size(seasons)];
  land.overrides.SetColor("_Grass", Color::Hex(season.grass[island % 4]));
  land.overrides.SetColor("_Leaves", Color::Hex(season.leaves));
  land.overrides.SetColor("_Blossoms", Color::Hex(season.blossoms));
  land.overrides.SetColor("_Light", Color::Hex(season.light).WithAlpha(isPassed ? 0 : 1));
}

// A grid for the sea, fine enough for waves.
Mesh& Sea() {
  static Mesh& sea = []() -> Mesh& {
    constexpr int columns = 30, rows = 35;
    constexpr float step = 1.9f;
    Mesh& mesh = Mesh::Create("sea");
    mesh.parts.resize(1);
    for (int row = 0; row <= rows; ++row) {
      for (int column = 0; column <= columns; ++column) {
        const float x = static_cast<float>(column) - columns / 2.0f;
        mesh.vertices.push_back({{x * step, 0, static_cast<float>(row) * step}, Vec3::Up, {}, {}});
        if (row == rows || column == columns) continue;
        const int a = row * (columns + 1) + column, b = a + columns + 1;
        mesh.parts[0].insert(mesh.parts[0].end(), {a, b, a + 1, a + 1, b, b + 1});
      }
    }
    mesh.Upload();
    return mesh;
  }();
  return sea;
}

// Where a line of the screen meets the ground. The line is `degrees` below the middle of the camera's view.
float GroundAt(const Camera& camera, float degrees) {
  const Vec3 eye = camera.Place().Position(), forward = camera.Place().Forward();
  const float down = std::atan2(-forward.y, forward.z) + degrees * std::numbers::pi_v<float> / 180;
  return eye.z + eye.y / std::tan(std::max(down, 0.15f));
}
}  // namespace

float MapHorizon(const Camera& camera) {
  constexpr float lastLevel = 43;  // distance ahead of the camera; farther levels have no number
  return std::min(GroundAt(camera, camera.FieldOfView() * -0.45f), camera.Place().Position().z + lastLevel);
}

void MapScenery::OnCreated() {
  const auto add = [&](const char* name, Vec3 at, Mesh* mesh, const char* material) -> Renderer& {
    Renderer& renderer = Object().AddChild(name, {.position = at}).Add<Renderer>();
    if (mesh) renderer.SetMesh(*mesh);
    renderer.SetMaterial(Material::Named(material));
    return renderer;
  };
  const auto addLand = [&](const char* name) -> Renderer& {
    Renderer& land = add(name, {}, nullptr, "land");
    land.SetMaterial(Material::Named("ground"), 1);
    return land;
  };
  for (Place& place : places_) place.land = addLand("Island");
  harbour_ = addLand("Harbour");
  water_ = add("Water", {0, -1.22f, 0}, &Sea(), "water").Place();
  horizon_ = add("Horizon", {}, &HorizonClouds(), "cloud").Place();
  const TokenLook look = LookOf(MapToken::Done);
  for (Stone& stone : stones_) {
    Renderer& renderer = add("Stone", {}, &TokenMesh(), "toy");
    renderer.overrides.SetColor("_Foot", Color::Hex(look.foot));
    renderer.overrides.SetColor("_Top", Color::Hex(look.top));
    stone.object = renderer.Object();
    stone.object->SetActive(false);
    if (signs) stone.number = AddStoneSign(*signs, renderer.Place());
  }
}

void MapScenery::Follow() {
  const base::Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const float half = camera->FieldOfView() / 2, near = GroundAt(*camera, half);
  const float horizon = MapHorizon(*camera);
  const auto map = Get<game::SagaMapView>();
  passed_ = map ? static_cast<float>(map->CurrentMaxLevel()) * levelSpacing : 0;
  if (map && !map->allLevelObject.empty()) ShowStones(map->allLevelObject.front()->levelObjectNumber);
  constexpr float tallest = 3;  // objects this far below the screen can still be visible
  const int first = IslandAt(near - tallest);
  for (int i = 0; i < static_cast<int>(places_.size()); ++i) Show(first + i, i >= 3, horizon);
  harbour_->SetMesh(near < 0 ? base::Ref<Mesh>(HarbourMesh()) : nullptr);
  const auto move = [](engine::Transform& what, float z) {
    Vec3 at = what.Position();
    at.z = z;
    what.SetPosition(at);
  };
  move(*water_, near - 2);
  move(*horizon_, horizon);
}

void MapScenery::ShowStones(int firstLevel) {
  if (std::exchange(firstLevel_, firstLevel) == firstLevel) return;
  int level = firstLevel;
  for (const Stone& stone : stones_) {
    stone.object->SetActive(--level >= 0);
    stone.object->Place().SetLocalPosition(PathAt(static_cast<float>(level)));
    if (stone.number) NumberStone(*stone.number, level);
  }
}

void MapScenery::Show(int island, bool isFar, float horizon) {
  Place& place = places_[static_cast<std::size_t>(island) % places_.size()];
  const bool isPassed = IslandCoast(island) < passed_;
  if (place.island != island || place.isPassed != isPassed) {
    place.island = island;
    place.isPassed = isPassed;
    place.land->Place().SetLocalPosition({0, 0, IslandStart(island)});
    Tint(*place.land, island, isPassed);
  }
  place.land->SetMesh(IslandCoast(island) < horizon ? base::Ref<Mesh>(IslandMesh(island, isFar)) : nullptr);
}

}  // namespace scenes
