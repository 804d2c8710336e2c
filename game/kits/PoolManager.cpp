/*
 * Reuses copies of prefabs, in one pool for each id. Objects move between two lists: GetInstance
 * takes one from the free list to the busy list and activates it, and Free deactivates it and
 * moves it back. Others may destroy pooled objects at any time, so the lists can hold empty
 * references until GetInstance drops them. PoolGenerator fills the manager with its pools at the
 * start.
 */
#include "game/kits/PoolManager.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"

namespace game {
using Objects = std::vector<Ref<GameObject>>;

static void DropDestroyed(Objects& objects) {
  std::erase_if(objects, [](const Ref<GameObject>& object) { return !object; });
}

void PoolManager::CreatePool(const std::string& id, const Template& prefab, int count, bool limited) {
  // The first pool of an id stays as it is; a second call changes neither its prefab nor its size.
  if (PoolExists(id)) return LogError("A pool already exists for the object {}", id);
  Pool& pool = pools_[id];
  pool.limitedPool = limited;
  pool.prefab = prefab;
  // The pool is registered all the same, so GetInstance finds it but has nothing to copy.
  if (!prefab) return LogWarning("There is no prefab for the pool {}", id);
  for (int i = 0; i < count; ++i) {
    GameObject& object = prefab.Copy(Place());
    object.SetName(object.Name() + std::to_string(i));
    object.SetActive(false);
    pool.freeInstances.push_back(object);
  }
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
  // An unlimited pool grows on demand. The new copy counts as busy at once and joins the free list
  // when it is given back.
  if (pool.freeInstances.empty() && !pool.limitedPool && pool.prefab) {
    pool.busyInstances.push_back(pool.prefab.Copy(nullptr));
    return pool.busyInstances.back();
  }
  // A full limited pool takes back the object that has been busy longest, since new ones are added
  // at the end. Whoever still uses it loses it without notice.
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

void PoolManager::Free(Pool& pool, GameObject& object) {
  object.SetActive(false);
  // It sleeps without being inactive itself when its scene ends: nothing can move to it any more.
  const bool mayEnd = Object().IsActive() && !Object().IsActiveInScene();
  if (!mayEnd) object.Place().SetParent(Place(), Transform::Keep::World);
  const Ref<GameObject> freed = object;
  // An object freed twice must not be listed twice, or two callers would receive the same one.
  if (std::ranges::find(pool.freeInstances, freed) != pool.freeInstances.end()) return;
  std::erase(pool.busyInstances, freed);
  pool.freeInstances.push_back(freed);
}

void PoolManager::FreePool(std::string_view id) {
  const auto found = pools_.find(id);
  if (found == pools_.end()) return;
  // Iterates over a copy, because Free removes entries from the busy list.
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
  // Destroys only the free objects. Busy ones live on without a pool; call FreePool first to
  // include them.
  for (const Ref<GameObject>& object : found->second.freeInstances) {
    if (object) object->Destroy();
  }
  // The id may be a view of this entry's own key, as in ReleaseAllPools, so it must not be used
  // after this.
  pools_.erase(found);
}

void PoolManager::ReleaseAllPools() {
  while (!pools_.empty()) ReleasePool(pools_.begin()->first);
}

void PoolGenerator::OnStart() {
  const Ref<PoolManager> manager = PoolManager::Instance();
  if (!manager) return LogError("There is no PoolManager for the pools of {}", Object().Name());
  for (const PoolingObject& pool : poolingObjects) {
    manager->CreatePool(pool.m_ID, pool.prefab, pool.count, isLimited);
  }
}

}  // namespace game
