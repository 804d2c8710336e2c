#include "engine/render/Cutout.h"

#include "engine/render/Gl.h"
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
  size_ = size;
  pivot_ = pivot;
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

bool Cutout::Covers(Vec2 point) const {
  const float right = (pivot_.x + point.x) / size_.x, down = (pivot_.y - point.y) / size_.y;  // shares of the size
  if (sprite_.empty() || !(right >= 0 && right < 1 && down >= 0 && down < 1)) return false;
  const gl::Pixels picture = gl::ReadPicture(sprite_ + ".png", true);
  const auto column = static_cast<std::size_t>(right * static_cast<float>(picture.width));
  const auto row = static_cast<std::size_t>(down * static_cast<float>(picture.height));
  const std::size_t pixel = row * static_cast<std::size_t>(picture.width) + column;
  return static_cast<unsigned char>(picture.bytes.at(4 * pixel + 3)) > 127;
}

}  // namespace engine
