#include "game/tower/MergedMesh.h"

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Transform.h"

namespace game {

static void Append(Mesh& merged, const Mesh& mesh, const Transform& place) {
  const int first = static_cast<int>(merged.vertices.size());
  for (Mesh::Vertex vertex : mesh.vertices) {
    vertex.position = place.ToWorld(vertex.position);
    vertex.normal = place.Rotation() * vertex.normal;
    merged.vertices.push_back(vertex);
  }
  for (const std::vector<int>& part : mesh.parts) {
    for (const int vertex : part) merged.parts[0].push_back(first + vertex);
  }
}

Mesh& MergeMeshes(const std::string& name, const std::vector<Ref<Renderer>>& renderers) {
  Mesh& merged = Mesh::Create(name);
  merged.parts.resize(1);
  for (const Ref<Renderer>& renderer : renderers) {
    if (renderer && renderer->ShownMesh()) Append(merged, *renderer->ShownMesh(), renderer->Place());
  }
  merged.Upload();
  return merged;
}

}  // namespace game
