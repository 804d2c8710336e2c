#include "scenes/map/MapScenery.h"

#include <numbers>

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "scenes/map/MapClouds.h"
#include "scenes/map/MapIslands.h"

namespace scenes {
using base::Color;
using base::Vec3;
using engine::Camera;
using engine::Material;
using engine::Mesh;
using engine::Renderer;

namespace {
// What grows changes every ten levels, a little from one island to the next.
struct Season {
  const char* grass[4];
  const char *leaves, *blossoms;
};
constexpr Season seasons[] = {{{"6FD88A", "8FDF62", "62D59A", "7FDB6A"}, "35B779", "FF8FB4"}};

void Tint(Renderer& land, int island) {
  const Season& season = seasons[static_cast<std::size_t>(island / 4) % std::size(seasons)];
  land.overrides.SetColor("_Grass", Color::Hex(season.grass[island % 4]));
  land.overrides.SetColor("_Leaves", Color::Hex(season.leaves));
  land.overrides.SetColor("_Blossoms", Color::Hex(season.blossoms));
}

// Where on the ground a line of the screen lies, which is so many degrees below the middle of what the camera sees.
float GroundAt(const Camera& camera, float degrees) {
  const Vec3 eye = camera.Place().Position(), forward = camera.Place().Forward();
  const float down = std::atan2(-forward.y, forward.z) + degrees * std::numbers::pi_v<float> / 180;
  return eye.z + eye.y / std::tan(std::max(down, 0.15f));
}
}  // namespace

void MapScenery::OnCreated() {
  const auto add = [&](const char* name, Vec3 at, Mesh* mesh, const char* material) -> Renderer& {
    Renderer& renderer = Object().AddChild(name, {.position = at}).Add<Renderer>();
    if (mesh) renderer.SetMesh(*mesh);
    renderer.SetMaterial(Material::Named(material));
    return renderer;
  };
  for (Place& place : places_) {
    place.land = add("Island", {}, nullptr, "land");
    place.land->SetMaterial(Material::Named("shore"), 1);
  }
  water_ = add("Water", {0, -1.22f, 0}, &Mesh::Named("quad"), "water").Place();
  water_->SetScale({160, 1, 160});
  horizon_ = add("Horizon", {}, &HorizonClouds(), "cloud").Place();
}

void MapScenery::Follow() {
  const base::Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const float half = camera->FieldOfView() / 2, near = GroundAt(*camera, half);
  int first = std::max(MapIsland::At(near) - 1, 0);
  for (int i = 0; i < static_cast<int>(places_.size()); ++i) Show(first + i);
  const auto move = [](engine::Transform& what, float z) {
    Vec3 at = what.Position();
    at.z = z;
    what.SetPosition(at);
  };
  move(*water_, near + 60);
  move(*horizon_, GroundAt(*camera, half * -0.9f));
}

void MapScenery::Show(int island) {
  Place& place = places_[static_cast<std::size_t>(island) % places_.size()];
  if (place.island == island) return;
  place.island = island;
  place.land->SetMesh(MapIsland::Made(island));
  place.land->Place().SetLocalPosition({0, 0, MapIsland::Begin(island)});
  Tint(*place.land, island);
}

}  // namespace scenes
