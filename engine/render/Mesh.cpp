#include "engine/render/Mesh.h"

#include "base/Log.h"
#include "engine/render/MeshBuffers.h"
#include "engine/render/Shapes.h"

namespace engine {
using base::Vec3;

namespace {
template <class Fill>
Mesh& Make(const char* name, Fill fill) {
  Mesh& mesh = Mesh::Create(name);
  fill(mesh);
  mesh.Upload();
  return mesh;
}
}  // namespace

Mesh::Mesh(std::string name) : name_(std::move(name)) {}
Mesh::~Mesh() = default;
Mesh& Mesh::Create(std::string name) { return *new Mesh(std::move(name)); }

Mesh& Mesh::Named(const std::string& name) {
  static Mesh* const basics[] = {
      &Make("cube", [](Mesh& mesh) { shapes::FillCube(mesh, 0.14f, 3); }),
      &Make("small cube", [](Mesh& mesh) { shapes::FillCube(mesh, 0.16f, 1); }),
      &Make("sphere", shapes::FillSphere),
      &Make("cylinder", shapes::FillCylinder),
      &Make("quad", shapes::FillQuad),
  };
  for (Mesh* mesh : basics) {
    if (mesh->name_ == name) return *mesh;
  }
  base::LogError("no mesh named '{}'", name);
  return *basics[0];
}

void Mesh::Upload() {
  Vec3 low = vertices.empty() ? Vec3() : vertices[0].position, high = low;
  for (const Vertex& vertex : vertices) {
    const Vec3 at = vertex.position;
    low = {std::min(low.x, at.x), std::min(low.y, at.y), std::min(low.z, at.z)};
    high = {std::max(high.x, at.x), std::max(high.y, at.y), std::max(high.z, at.z)};
  }
  center_ = (low + high) * 0.5f;
  radius_ = 0;
  for (const Vertex& vertex : vertices) radius_ = std::max(radius_, (vertex.position - center_).Length());
  buffers_.reset();
}

}  // namespace engine
