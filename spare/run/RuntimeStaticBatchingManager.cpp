/*
 * Collects objects that do not move and draws them through one StaticBatch for each material. A
 * controller registers itself with the manager in OnCreated; the manager lets it merge its objects
 * at once or keeps it until ExecuteAllPending, which joins the lists of the waiting controllers.
 * Both ways end in the static Execute, which groups the renderers by material and gives each group
 * to a new child object.
 */
#include "spare/run/RuntimeStaticBatchingManager.h"

#include <map>
#include <set>

#include "base/Log.h"
#include "engine/physics/Body.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "spare/run/StaticBatch.h"

namespace game {

Ref<RuntimeStaticBatchingManager> RuntimeStaticBatchingManager::Instance() {
  // Once a search has been made and there is still no instance, returns null without searching
  // again. The first call sets `accessed` and goes on to the search.
  if (!instance_ && std::exchange(accessed, true)) return nullptr;
  return BaseSceneManager::Instance();
}

void RuntimeStaticBatchingManager::OnStart() { Object().KeepBetweenScenes(); }

void RuntimeStaticBatchingManager::Register(RuntimeStaticBatchingController& controller) {
  if (executeOnStart) return controller.Execute();
  pendingControllers_.push_back(controller);
}

void RuntimeStaticBatchingManager::ExecuteAllPending() {
  LogInfo("[{}] Executing {} pending RuntimeStaticBatchingControllers in batch", Tag, pendingControllers_.size());
  std::vector<Ref<GameObject>> objects;
  std::vector<Ref<Mesh>> meshes;
  // The exchange empties the member list, so a second call does not merge the same objects again.
  // Controllers may have been destroyed while they waited.
  for (const auto& controller : std::exchange(pendingControllers_, {})) {
    if (!controller) continue;
    objects.insert(objects.end(), controller->staticObjects.begin(), controller->staticObjects.end());
    meshes.insert(meshes.end(), controller->meshes.begin(), controller->meshes.end());
  }
  RuntimeStaticBatchingController::Execute(objects, meshes, Object());
}

void RuntimeStaticBatchingManager::RefreshRoot() {
  if (root) root->Destroy();
  root = Object().HomeScene().AddObject("Combined mesh root");
  root->Place().SetParent(Place(), Transform::Keep::World);
}

// ---- the objects ----

void RuntimeStaticBatchingController::OnCreated() {
  if (const auto manager = RuntimeStaticBatchingManager::Instance()) manager->Register(*this);
}

void RuntimeStaticBatchingController::Add(GameObject& object) {
  AddInternal(object);
  for (Transform* child : object.Place().Children()) Add(child->Object());
}
void RuntimeStaticBatchingController::AddInternal(GameObject& object) {
  const Ref<Renderer> look = object.Get<Renderer>();
  if (!look) return;
  staticObjects.push_back(object);
  const Ref<Mesh> mesh = look->ShownMesh();
  if (mesh && std::ranges::find(meshes, mesh) == meshes.end()) meshes.push_back(mesh);
}

// Climbs through all parents, because a body that physics moves takes the objects below it along.
// Kinematic bodies do not count.
bool RuntimeStaticBatchingController::CanCombine(const Ref<GameObject>& object) {
  if (!object || !object->IsActiveInScene()) return false;
  for (Ref<Transform> at = object->Place(); at; at = at->Parent()) {
    const Ref<Body> body = at->Get<Body>();
    if (body && !body->IsKinematic()) return false;
  }
  return true;
}

void RuntimeStaticBatchingController::Execute() { Execute(staticObjects, meshes, Object()); }

void RuntimeStaticBatchingController::Execute(std::vector<Ref<GameObject>>& objects, const std::vector<Ref<Mesh>>&,
                                              GameObject& root) {
  // The loop below uses each entry without a null check.
  std::erase_if(objects, [](const Ref<GameObject>& object) { return !object; });
  std::map<const Material*, std::vector<Ref<Renderer>>> byMaterial;
  std::set<const Renderer*> known;  // the list may contain an object twice
  for (const Ref<GameObject>& object : objects) {
    const Ref<Renderer> look = object->Get<Renderer>();
    // The insertion comes last and fails for a renderer seen before, which would otherwise be in
    // the merged mesh twice.
    if (!look || !StaticBatch::CanTake(*look) || !known.insert(look.Get()).second) continue;
    byMaterial[look->SharedMaterial().Get()].push_back(look);
  }
  // Each group holds at least one renderer, as StaticBatch::Merge requires.
  for (const auto& [material, renderers] : byMaterial) {
    GameObject& merged = root.HomeScene().AddObject("Combined mesh");
    merged.Place().SetParent(root.Place(), Transform::Keep::World);
    merged.Add<StaticBatch>().Merge(renderers);
  }
}

}  // namespace game
