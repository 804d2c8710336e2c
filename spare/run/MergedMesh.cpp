/*
 * Copies the vertices of several meshes, converted to world coordinates, into one new mesh.
 * MergeMeshes asks CanMerge about each renderer and passes the accepted ones to Append, which puts
 * the indices of all parts into one part, so the merged mesh can have only one material.
 */
#include "spare/run/MergedMesh.h"

#include <algorithm>
#include <string_view>

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Transform.h"

namespace game {

// Transforms a normal. Its parts are divided by the scale, since a surface that is squashed along an axis faces more
// along this axis.
static Vec3 TurnNormal(const engine::Matrix& world, Vec3 normal) {
  // An axis scaled to length 2 turns a normal part of 1 into 2 / 4 = 0.5. The lower limit avoids a
  // division by zero for an axis scaled to 0.
  const auto part = [](Vec3 axis, float length) { return axis * (length / std::max(Dot(axis, axis), 1e-12f)); };
  return (part(world.x, normal.x) + part(world.y, normal.y) + part(world.z, normal.z)).Normalized();
}

static void Append(Mesh& merged, const Mesh& mesh, const engine::Matrix& world) {
  // Must be read before the vertices are added: after a mesh of 4 vertices, index 0 of the next
  // one becomes 4.
  const int first = static_cast<int>(merged.vertices.size());
  for (Mesh::Vertex vertex : mesh.vertices) {
    vertex.position = world * vertex.position;
    vertex.normal = TurnNormal(world, vertex.normal);
    merged.vertices.push_back(vertex);
  }
  for (const std::vector<int>& part : mesh.parts) {
    for (const int vertex : part) merged.parts[0].push_back(first + vertex);
  }
}

bool CanMerge(const Renderer& look) {
  static constexpr std::string_view aboutTheMiddle[] = {"Ball", "Cloud", "Country", "Flame", "Sea"};
  const Ref<Mesh> mesh = look.ShownMesh();
  const Ref<Material> material = look.SharedMaterial();
  if (!mesh || mesh->facesCamera || !mesh->picture.empty()) return false;
  // A null material passes, so callers that need one must check it themselves.
  return !material || std::ranges::find(aboutTheMiddle, material->ShaderName()) == std::end(aboutTheMiddle);
}

Mesh& MergeMeshes(const std::string& name, const std::vector<Ref<Renderer>>& renderers) {
  Mesh& merged = Mesh::Create(name);
  merged.parts.resize(1);
  for (const Ref<Renderer>& renderer : renderers) {
    if (renderer && CanMerge(*renderer)) Append(merged, *renderer->ShownMesh(), renderer->Place().ToWorld());
  }
  merged.Upload();
  return merged;
}

}  // namespace game
