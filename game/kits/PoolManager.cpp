#include "game/kits/PoolManager.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"

namespace game {
using Objects = std::vector<Ref<GameObject>>;

static void DropDestroyed(Objects& objects) {
  std::erase_if(objects, [](const Ref<GameObject>& object) { return !object; });
}

void PoolManager::CreatePool(const std::string& id, const Template& prefab, int count, bool limited) {
  if (PoolExists(id)) return LogError("A pool already exists for the object {}", id);
  Pool& pool = m_Pools[id];
  pool.m_LimitedPool = limited;
  pool.m_Prefab = prefab;
  if (!prefab) return LogWarning("There is no prefab for the pool {}", id);
  for (int i = 0; i < count; ++i) {
    GameObject& object = prefab.Copy(Place());
    object.SetName(object.Name() + std::to_string(i));
    object.SetActive(false);
    pool.m_FreeInstances.push_back(object);
  }
}

Ref<GameObject> PoolManager::GetInstance(std::string_view id) {
  const auto found = m_Pools.find(id);
  if (found == m_Pools.end()) {
    LogError("There is no pool for the object {} ! can't return any object", id);
    return nullptr;
  }
  Pool& pool = found->second;
  DropDestroyed(pool.m_FreeInstances);
  DropDestroyed(pool.m_BusyInstances);
  if (pool.m_FreeInstances.empty() && !pool.m_LimitedPool && pool.m_Prefab) {
    pool.m_BusyInstances.push_back(pool.m_Prefab.Copy(nullptr));
    return pool.m_BusyInstances.back();
  }
  if (pool.m_FreeInstances.empty() && !pool.m_BusyInstances.empty()) Free(pool, *pool.m_BusyInstances.front());
  if (pool.m_FreeInstances.empty()) return nullptr;

  const Ref<GameObject> object = pool.m_FreeInstances.back();
  pool.m_FreeInstances.pop_back();
  pool.m_BusyInstances.push_back(object);
  object->SetActive(true);
  return object;
}

void PoolManager::FreeInstance(std::string_view id, GameObject& object) {
  const auto found = m_Pools.find(id);
  if (found == m_Pools.end()) return LogError("There is no pool for the object {} ! can't free this object", id);
  Free(found->second, object);
}

void PoolManager::Free(Pool& pool, GameObject& object) {
  if (!Object().IsActiveInScene()) return;  // the scene closes, and takes all of them along
  object.SetActive(false);
  object.Place().SetParent(Place(), Transform::Keep::World);
  const Ref<GameObject> freed = object;
  if (std::ranges::find(pool.m_FreeInstances, freed) != pool.m_FreeInstances.end()) return;
  std::erase(pool.m_BusyInstances, freed);
  pool.m_FreeInstances.push_back(freed);
}

void PoolManager::FreePool(std::string_view id) {
  const auto found = m_Pools.find(id);
  if (found == m_Pools.end()) return;
  const Objects busy = found->second.m_BusyInstances;
  for (const Ref<GameObject>& object : busy) {
    if (object) Free(found->second, *object);
  }
}

void PoolManager::FreeAllPools() {
  for (const auto& [id, pool] : m_Pools) FreePool(id);
}

void PoolManager::ReleasePool(std::string_view id) {
  const auto found = m_Pools.find(id);
  if (found == m_Pools.end()) return;
  for (const Ref<GameObject>& object : found->second.m_FreeInstances) {
    if (object) object->Destroy();
  }
  m_Pools.erase(found);
}

void PoolManager::ReleaseAllPools() {
  while (!m_Pools.empty()) ReleasePool(m_Pools.begin()->first);
}

void PoolGenerator::OnStart() {
  const Ref<PoolManager> manager = PoolManager::Instance();
  for (const PoolingObject& pool : m_PoolingObjects) {
    manager->CreatePool(pool.m_ID, pool.m_Prefab, pool.m_Count, m_isLimited);
  }
}

}  // namespace game
