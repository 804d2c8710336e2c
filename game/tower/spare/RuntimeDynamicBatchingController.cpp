#include "game/tower/spare/RuntimeDynamicBatchingController.h"

#include "base/Text.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/tower/MergedMesh.h"

namespace game {

void RuntimeDynamicBatchingController::OnCreated() {
  if (dontDestroyOnLoad) Object().KeepBetweenScenes();
}

void RuntimeDynamicBatchingController::Add(GameObject& object, bool instantly) {
  const Ref<Renderer> look = object.Get<Renderer>();
  const Ref<Material> material = look ? look->SharedMaterial() : nullptr;
  if (!material || look->SharedMaterial(1)) return;
  CombineModel& model = combined_[material.Get()];
  if (!model.gameObject) {
    model.gameObject = Object().HomeScene().AddObject(Format("Combined mesh for material {}", material->LogName()));
    model.gameObject->Add<Renderer>().SetMaterial(material);
  }
  if (instantly) {
    CombineMeshes(model, {look});
  } else {
    model.pendingMeshFilters.push_back(look);
  }
}

void RuntimeDynamicBatchingController::AddRecursive(GameObject& object, bool instantly) {
  Add(object, instantly);
  for (Transform* child : object.Place().Children()) AddRecursive(child->Object(), instantly);
}

void RuntimeDynamicBatchingController::CombineMeshes(CombineModel& model, const std::vector<Ref<Renderer>>& renderers) {
  Mesh& merged = MergeMeshes(model.gameObject->Name(), renderers);
  model.gameObject->Get<Renderer>()->SetMesh(merged);
  if (model.combinedMesh) model.combinedMesh->Destroy();
  model.combinedMesh = merged;
}

void RuntimeDynamicBatchingController::ApplyPendingChanges() {
  for (auto& [material, model] : combined_) {
    if (model.gameObject) CombineMeshes(model, std::exchange(model.pendingMeshFilters, {}));
  }
}

void RuntimeDynamicBatchingController::Clear() {
  for (auto& [material, model] : combined_) {
    if (model.combinedMesh) model.combinedMesh->Destroy();
    if (model.gameObject) model.gameObject->Destroy();
  }
  combined_.clear();
}

}  // namespace game
