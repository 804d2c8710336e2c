#include "game/tower/spare/RuntimeStaticBatchingManager.h"

#include <map>

#include "base/Log.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/tower/MergedMesh.h"

namespace game {
namespace {

// A merged mesh lasts as long as the object that shows it.
class MergedObject : public Component {
 public:
  Ref<Mesh> mesh;

 protected:
  void OnDestroyed() override {
    if (mesh) mesh->Destroy();
  }
};
}  // namespace

void RuntimeStaticBatchingManager::OnStart() { Object().KeepBetweenScenes(); }

void RuntimeStaticBatchingManager::Register(RuntimeStaticBatchingController& controller) {
  if (executeOnStart) return Execute(controller.staticObjects, controller.Object());
  pendingControllers_.push_back(controller);
}

void RuntimeStaticBatchingManager::ExecuteAllPending() {
  LogInfo("Executing {} pending RuntimeStaticBatchingControllers in batch", pendingControllers_.size());
  std::vector<Ref<GameObject>> objects;
  for (const auto& controller : std::exchange(pendingControllers_, {})) {
    if (controller) objects.insert(objects.end(), controller->staticObjects.begin(), controller->staticObjects.end());
  }
  Execute(objects, Object());
}

void RuntimeStaticBatchingManager::Execute(const std::vector<Ref<GameObject>>& objects, GameObject& root) {
  std::map<const Material*, std::vector<Ref<Renderer>>> byMaterial;
  for (const Ref<GameObject>& object : objects) {
    const Ref<Renderer> look = object ? object->Get<Renderer>() : nullptr;
    const Ref<Material> material = look ? look->SharedMaterial() : nullptr;
    if (material && !look->SharedMaterial(1) && look->IsAwake()) byMaterial[material.Get()].push_back(look);
  }
  for (const auto& [material, renderers] : byMaterial) {
    GameObject& merged = root.HomeScene().AddObject("Combined mesh");
    MergedObject& owner = merged.Add<MergedObject>();
    owner.mesh = MergeMeshes(merged.Name(), renderers);
    Renderer& look = merged.Add<Renderer>();
    look.SetMesh(owner.mesh);
    look.SetMaterial(renderers.front()->SharedMaterial());
    merged.Place().SetParent(root.Place(), Transform::Keep::World);
    for (const Ref<Renderer>& renderer : renderers) renderer->SetEnabled(false);
  }
}

void RuntimeStaticBatchingController::OnCreated() {
  if (const auto manager = RuntimeStaticBatchingManager::Instance()) manager->Register(*this);
}

void RuntimeStaticBatchingController::Add(GameObject& object) {
  if (object.Get<Renderer>()) staticObjects.push_back(object);
  for (Transform* child : object.Place().Children()) Add(child->Object());
}

}  // namespace game
