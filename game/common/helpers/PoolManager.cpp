#include "game/common/helpers/PoolManager.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"

namespace game {
using Objects = std::vector<Ref<GameObject>>;

static void DropDestroyed(Objects& objects) {
  std::erase_if(objects, [](const Ref<GameObject>& object) { return !object; });
}

void PoolManager::CreatePool(const std::string& id, const Template& prefab, int count, bool limited) {
  if (PoolExists(id)) return LogError("A pool already exists for the object {}", id);
  if (!prefab) LogWarning("There is no prefab for the pool {}", id);
  Pool pool{limited, prefab, {}, {}};
  for (int i = 0; prefab && i < count; ++i) {
    GameObject& object = prefab.Copy(Place());
    object.SetName(object.Name() + std::to_string(i));
    object.SetActive(false);
    pool.freeInstances.push_back(object);
  }
  // Registers the pool last, since an object that returns itself when it is deactivated would otherwise be in the pool
  // twice.
  pools_.emplace(id, std::move(pool));
}

Ref<GameObject> PoolManager::GetInstance(std::string_view id) {
  const auto found = pools_.find(id);
  if (found == pools_.end()) {
    LogError("There is no pool for the object {} ! can't return any object", id);
    return nullptr;
  }
  Pool& pool = found->second;
  DropDestroyed(pool.freeInstances);
  DropDestroyed(pool.busyInstances);
  if (pool.freeInstances.empty() && !pool.limitedPool && pool.prefab) {
    pool.busyInstances.push_back(pool.prefab.Copy(nullptr));
    return pool.busyInstances.back();
  }
  if (pool.freeInstances.empty() && pool.limitedPool && !pool.busyInstances.empty())
    Free(pool, *pool.busyInstances.front());
  if (pool.freeInstances.empty()) return nullptr;

  const Ref<GameObject> object = pool.freeInstances.back();
  pool.freeInstances.pop_back();
  pool.busyInstances.push_back(object);
  object->SetActive(true);
  return object;
}

void PoolManager::FreeInstance(std::string_view id, GameObject& object) {
  const auto found = pools_.find(id);
  if (found == pools_.end()) return LogError("There is no pool for the object {} ! can't free this object", id);
  Free(found->second, object);
}

// True while the manager's scene is closing: the manager is inactive although no object above it was deactivated.
// Objects can no longer move below it.
bool PoolManager::MayEnd() const {
  if (Object().IsActiveInScene()) return false;
  Ref<Transform> place = Place();
  while (place && place->Object().IsActive()) place = place->Parent();
  return !place;
}

void PoolManager::Free(Pool& pool, GameObject& object) {
  object.SetActive(false);
  if (!MayEnd()) object.Place().SetParent(Place(), Transform::Keep::World);
  const Ref<GameObject> freed = object;
  if (std::ranges::find(pool.freeInstances, freed) != pool.freeInstances.end()) return;
  std::erase(pool.busyInstances, freed);
  pool.freeInstances.push_back(freed);
}

void PoolManager::FreePool(std::string_view id) {
  const auto found = pools_.find(id);
  if (found == pools_.end()) return;
  const Objects busy = found->second.busyInstances;
  for (const Ref<GameObject>& object : busy) {
    if (object) Free(found->second, *object);
  }
}

void PoolManager::FreeAllPools() {
  for (const auto& [id, pool] : pools_) FreePool(id);
}

void PoolManager::ReleasePool(std::string_view id) {
  const auto found = pools_.find(id);
  if (found == pools_.end()) return;
  // Removes the pool first, so that objects that return themselves when they are destroyed do not find it.
  const auto released = pools_.extract(found);
  for (const Ref<GameObject>& object : released.mapped().freeInstances) {
    if (object) object->Destroy();
  }
}

void PoolManager::ReleaseAllPools() {
  while (!pools_.empty()) ReleasePool(pools_.begin()->first);
}

void PoolGenerator::OnStart() {
  const Ref<PoolManager> manager = PoolManager::Instance();
  if (!manager) return LogError("There is no PoolManager, so the pools of {} are not created", Object().Name());
  for (const PoolingObject& pool : poolingObjects) {
    manager->CreatePool(pool.m_ID, pool.prefab, pool.count, isLimited);
  }
}

}  // namespace game
