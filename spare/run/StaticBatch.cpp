/*
 * Takes the meshes away from its renderers and draws them merged into one mesh. OnLateFrame
 * compares the state of each part with what Takes allows and calls Refresh on a difference, which
 * rebuilds the merged mesh from scratch. GiveBack returns a mesh to its renderer before a rebuild
 * and when the batch is disabled.
 */
#include "spare/run/StaticBatch.h"

#include <utility>

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "spare/run/MergedMesh.h"

namespace game {

// False for ring pieces, which need their own mesh for their inlay and their shadow.
bool StaticBatch::CanTake(const Renderer& renderer) {
  const bool isPlain = renderer.SharedMaterial() && renderer.MaterialCount() == 1 && renderer.overrides.IsEmpty();
  // The mesh may be null, which CanMerge rejects, so that test must come before `arc` is read.
  return isPlain && renderer.IsAwake() && CanMerge(renderer) && renderer.ShownMesh()->arc.angle == 0;
}

void StaticBatch::Merge(const std::vector<Ref<Renderer>>& renderers) {
  for (const Ref<Renderer>& renderer : renderers) parts_.push_back({renderer});
  material_ = renderers.front()->SharedMaterial();
  Object().Add<Renderer>().SetMaterial(material_);
  if (IsAwake()) Refresh();
}

void StaticBatch::OnLateFrame() {
  // A destroyed renderer that is still shown stays listed until Refresh has removed it from the
  // merged mesh.
  std::erase_if(parts_, [](const Part& part) { return !part.renderer && !part.isShown; });
  if (parts_.empty()) return Object().Destroy();
  const auto hasChanged = [&](const Part& part) { return part.isShown != Takes(part); };
  if (std::ranges::any_of(parts_, hasChanged)) Refresh();
}

bool StaticBatch::Takes(const Part& part) const {
  const Ref<Renderer>& renderer = part.renderer;
  if (!renderer || renderer->SharedMaterial() != material_) return false;
  if (!part.isShown) return CanTake(*renderer);
  // A shown part has had its mesh taken away, so CanTake would refuse it; a mesh found here was
  // set by other code.
  const bool hasNewMesh = renderer->ShownMesh().Get();
  return renderer->IsAwake() && renderer->overrides.IsEmpty() && !hasNewMesh;
}

void StaticBatch::GiveBack(Part& part) {
  const bool wasShown = std::exchange(part.isShown, false);
  if (wasShown && part.renderer && !part.renderer->ShownMesh()) part.renderer->SetMesh(part.mesh);
}

// Converts the mesh from world coordinates to those of the object that will draw it, which may not be at the origin.
static void TakeAlong(Mesh& mesh, const Transform& place) {
  const engine::Matrix& world = place.ToWorld();
  for (Mesh::Vertex& vertex : mesh.vertices) {
    vertex.position = place.ToLocal(vertex.position);
    const Vec3 normal = vertex.normal;
    // Normals need the transpose of the world matrix here: with x scaled by 2, (1, 1, 0) becomes
    // (2, 1, 0) before it is normalised.
    vertex.normal = Vec3{Dot(world.x, normal), Dot(world.y, normal), Dot(world.z, normal)}.Normalized();
  }
  mesh.Upload();
}

void StaticBatch::Refresh() {
  std::vector<Ref<Renderer>> shown;
  for (Part& part : parts_) {
    // Must be asked before GiveBack, which resets isShown. The meshes must in turn be back before
    // MergeMeshes reads them.
    const bool isTaken = Takes(part);
    GiveBack(part);
    part.isShown = isTaken;
    if (isTaken) shown.push_back(part.renderer);
  }
  Mesh& merged = MergeMeshes(Object().Name(), shown);
  TakeAlong(merged, Place());
  for (Part& part : parts_) {
    if (!part.isShown) continue;
    part.mesh = part.renderer->ShownMesh();
    part.renderer->SetMesh(nullptr);
  }
  Get<Renderer>()->SetMesh(merged);
  if (merged_) merged_->Destroy();
  merged_ = merged;
}

void StaticBatch::OnDisabled() {
  // This resets isShown, so the first late frame after the batch is enabled again merges anew.
  for (Part& part : parts_) GiveBack(part);
  if (merged_) merged_->Destroy();
}

}  // namespace game
