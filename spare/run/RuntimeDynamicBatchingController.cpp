/*
 * Keeps one CombineModel for each material, found by the address of the material. Add lets the
 * model merge the renderer at once or list it until ApplyPendingChanges. Both ways end in
 * CombineMeshes, which builds a new mesh from only the renderers it is given. Clear destroys the
 * objects and meshes of the models, also when the controller is destroyed.
 */
#include "spare/run/RuntimeDynamicBatchingController.h"

#include "base/Text.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "spare/run/MergedMesh.h"

namespace game {

void RuntimeDynamicBatchingController::OnCreated() {
  if (dontDestroyOnLoad) Object().KeepBetweenScenes();
}

void RuntimeDynamicBatchingController::Add(GameObject& object, bool instantly) {
  const Ref<Renderer> look = object.Get<Renderer>();
  const Ref<Material> material = look ? look->SharedMaterial() : nullptr;
  if (!material || look->MaterialCount() != 1) return;
  const auto known = combined_.find(material.Get());
  // Drops a model that was destroyed with its scene, or that belongs to a destroyed material with the same address.
  if (known != combined_.end() && !known->second.Shows(*material)) {
    // Erasing alone would leave the mesh and the object behind, as CombineModel has no destructor
    // that destroys them.
    known->second.Destroy();
    combined_.erase(known);
  }
  combined_.try_emplace(material.Get(), *material).first->second.Add(*look, instantly);
}

void RuntimeDynamicBatchingController::AddRecursive(GameObject& object, bool instantly) {
  Add(object, instantly);
  // Each instant Add replaces the one before for its material, so to merge a whole tree, pass
  // false and then call ApplyPendingChanges.
  for (Transform* child : object.Place().Children()) AddRecursive(child->Object(), instantly);
}

void RuntimeDynamicBatchingController::ApplyPendingChanges() {
  for (auto& [material, model] : combined_) model.ApplyPendingChanges();
}

void RuntimeDynamicBatchingController::Clear() {
  for (auto& [material, model] : combined_) model.Destroy();
  combined_.clear();
}

// ---- the merged meshes of one material ----

using CombineModel = RuntimeDynamicBatchingController::CombineModel;

// gameObject must stay declared before meshRenderer, because members are initialised in that order
// and the second uses the first.
CombineModel::CombineModel(Material& material)
    : gameObject(Scenes::Active().AddObject(Format("Combined mesh for material {}", material.LogName()))),
      meshRenderer(gameObject->Add<Renderer>()) {
  meshRenderer->SetMaterial(material);
  CombineMeshes({});
}

bool CombineModel::Shows(const Material& material) const {
  return meshRenderer && meshRenderer->SharedMaterial().Get() == &material;
}

void CombineModel::Add(Renderer& meshFilter, bool instantly) {
  if (instantly) {
    CombineMeshes({meshFilter});
  } else {
    pendingMeshFilters.push_back(meshFilter);
  }
}

void CombineModel::CombineMeshes(const std::vector<Ref<Renderer>>& meshFilters) {
  if (!meshRenderer) return;
  Mesh& merged = MergeMeshes(gameObject->Name(), meshFilters);
  meshRenderer->SetMesh(merged);
  if (combinedMesh) combinedMesh->Destroy();
  combinedMesh = merged;
}

// The list is emptied even if the renderer is gone. Without waiting renderers, the model gets an
// empty mesh.
void CombineModel::ApplyPendingChanges() { CombineMeshes(std::exchange(pendingMeshFilters, {})); }

void CombineModel::Destroy() {
  if (combinedMesh) combinedMesh->Destroy();
  if (gameObject) gameObject->Destroy();
}

}  // namespace game
