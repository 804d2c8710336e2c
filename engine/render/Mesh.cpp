#include "engine/render/Mesh.h"

#include <cstring>
#include <map>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "engine/render/MeshBuffers.h"
#include "engine/render/MeshShapes.h"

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

static int made = 0;
Mesh::Mesh(std::string name) : name_(std::move(name)), number_(++made) {}
Mesh::~Mesh() = default;
Mesh& Mesh::Create(std::string name) { return *new Mesh(std::move(name)); }

Mesh& Mesh::Named(const std::string& name) {
  static Mesh* const basics[] = {
      &Make("cube", [](Mesh& mesh) { shapes::FillCube(mesh, 0.14f, 3); }),
      &Make("small cube", [](Mesh& mesh) { shapes::FillCube(mesh, 0.16f, 1); }),
      &Make("sphere", shapes::FillSphere),
      &Make("cylinder", shapes::FillCylinder),
      &Make("column", shapes::FillColumn),
      &Make("quad", shapes::FillQuad),
  };
  for (Mesh* mesh : basics) {
    if (mesh->name_ == name) return *mesh;
  }
  base::LogError("no mesh named '{}'", name);
  return *basics[0];
}

// The numbers of vertices and triangles; the vertices; three corners for each triangle.
Mesh& Mesh::OfSkin(const std::string& name) {
  static std::map<std::string, Mesh*>& known = *new std::map<std::string, Mesh*>;
  Mesh*& mesh = known[name];
  if (mesh) return *mesh;
  mesh = &Create(name);
  const std::string file = Files::ReadAsset("skins/" + name + ".mesh");
  const char* from = file.data();
  const auto next = [&]<class T>(T value) {
    std::memcpy(&value, from, sizeof value);
    from += sizeof value;
    return static_cast<float>(value);
  };
  const auto read = [&](float one) {
    const float x = next(std::int16_t()), y = next(std::int16_t()), z = next(std::int16_t());
    return Vec3{x, y, z} * (1 / one);
  };
  const int vertices = static_cast<int>(next(std::uint16_t())), triangles = static_cast<int>(next(std::uint16_t()));
  for (int i = 0; i < vertices; ++i) {
    Vertex& vertex = mesh->vertices.emplace_back();
    vertex.position = read(8192);
    vertex.normal = read(32767);
    const Vec3 pattern = read(32767);
    vertex.color = {pattern.x, pattern.y, pattern.z, next(std::uint8_t())};
    vertex.uv.x = next(std::uint8_t()) / 255;
    vertex.uv.y = next(std::uint8_t()) / 255;
    ++from;
  }
  mesh->parts.resize(1);
  for (int i = 0; i < triangles * 3; ++i) mesh->parts[0].push_back(static_cast<int>(next(std::uint16_t())));
  mesh->Upload();
  return *mesh;
}

void Mesh::Unload() { buffers_.reset(); }

void Mesh::Upload() {
  Vec3 low = vertices.empty() ? Vec3() : vertices[0].position, high = low;
  for (const Vertex& vertex : vertices) {
    const Vec3 at = vertex.position;
    low = {std::min(low.x, at.x), std::min(low.y, at.y), std::min(low.z, at.z)};
    high = {std::max(high.x, at.x), std::max(high.y, at.y), std::max(high.z, at.z)};
  }
  ends_ = {low, high};
  center_ = (low + high) * 0.5f;
  float furthest = 0;  // squared distance
  for (const Vertex& vertex : vertices) {
    const Vec3 way = vertex.position - center_;
    furthest = std::max(furthest, Dot(way, way));
  }
  radius_ = std::sqrt(furthest);
  buffers_.reset();
}

}  // namespace engine
