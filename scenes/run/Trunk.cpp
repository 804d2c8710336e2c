#include "scenes/run/Trunk.h"

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/TowerConfigs.h"

namespace scenes {
using namespace engine;

Material& TrunkMaterial() {
  return Material::Named(game::Config<game::TrunkStyle>().Transparency < 1 ? "trunk fading" : "trunk");
}

GameObject& AddTrunkPiece(GameObject& parent, const std::string& name, float middle, float length) {
  const float radius = 4.95f * game::Config<game::TrunkStyle>().Scale;
  GameObject& piece = parent.AddChild(name, {.position = {0, middle, 0}, .scale = {radius, length, radius}});
  Renderer& look = piece.Add<Renderer>();
  look.SetMesh(Mesh::Named("column"));
  look.SetMaterial(TrunkMaterial());
  return piece;
}

}  // namespace scenes
