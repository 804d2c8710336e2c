#include "engine/render/Cutout.h"

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"

namespace engine {
using base::Color;
using base::Vec2;
using base::Vec3;

Cutout::~Cutout() {
  if (mesh_) mesh_->Destroy();
}

void Cutout::SetSprite(const std::string& name, Vec2 size, Vec2 pivot) {
  if (name == sprite_) return;
  sprite_ = name;
  if (mesh_) mesh_->Destroy();
  mesh_ = nullptr;
  base::Ref<Renderer> renderer = Get<Renderer>();
  if (!renderer) {
    renderer = Object().Add<Renderer>();
    renderer->SetMaterial(Material::Named("cutout"));
  }
  if (!name.empty()) {
    Mesh& mesh = Mesh::Create(name);
    mesh.picture = name + ".png";
    for (const float y : {1.0f, 0.0f}) {
      for (const float x : {0.0f, 1.0f}) {
        const Vec3 corner = {x * size.x - pivot.x, pivot.y - y * size.y, 0};
        mesh.vertices.push_back({corner, -Vec3::Forward, {x, y}, Color::White});
      }
    }
    mesh.parts = {{0, 2, 1, 1, 2, 3}};
    mesh.Upload();
    mesh_ = mesh;
  }
  renderer->SetMesh(mesh_);
}

}  // namespace engine
