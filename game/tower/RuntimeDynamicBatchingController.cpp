#include "game/tower/RuntimeDynamicBatchingController.h"

#include "base/Text.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace game {

void RuntimeDynamicBatchingController::OnCreated() {
  if (dontDestroyOnLoad) Object().KeepBetweenScenes();
}

void RuntimeDynamicBatchingController::Add(GameObject& object, bool instantly) {
  const Ref<Renderer> look = object.Get<Renderer>();
  const Ref<Material> material = look ? look->SharedMaterial() : nullptr;
  if (!material || look->SharedMaterial(1)) return;
  CombineModel& model = combined[material.Get()];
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

void RuntimeDynamicBatchingController::CombineMeshes(CombineModel& model, const std::vector<Ref<Renderer>>& renderers) {
  Mesh& merged = Mesh::Create(model.gameObject->Name());
  merged.parts.resize(1);
  for (const Ref<Renderer>& renderer : renderers) {
    if (renderer && renderer->ShownMesh()) Append(merged, *renderer->ShownMesh(), renderer->Place());
  }
  merged.Upload();
  model.gameObject->Get<Renderer>()->SetMesh(merged);
  if (model.combinedMesh) model.combinedMesh->Destroy();
  model.combinedMesh = merged;
}

void RuntimeDynamicBatchingController::ApplyPendingChanges() {
  for (auto& [material, model] : combined) {
    if (model.gameObject) CombineMeshes(model, std::exchange(model.pendingMeshFilters, {}));
  }
}

void RuntimeDynamicBatchingController::Clear() {
  for (auto& [material, model] : combined) {
    if (model.combinedMesh) model.combinedMesh->Destroy();
    if (model.gameObject) model.gameObject->Destroy();
  }
  combined.clear();
}

}  // namespace game
