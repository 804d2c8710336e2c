#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Template.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// Lends copies of templates and takes them back, so that no objects are created during a run. Pools have names.
class PoolManager : public SingletonMB<PoolManager> {
 public:
  // A limited pool never creates more than `count` objects: if all are in use, it reuses the oldest.
  void CreatePool(const std::string& id, const Template& prefab, int count, bool limited);
  bool PoolExists(std::string_view id) const { return pools_.contains(id); }

  Ref<GameObject> GetInstance(std::string_view id);  // returns an active object, or null, such as for a missing pool
  void FreeInstance(std::string_view id, GameObject& object);

  void FreePool(std::string_view id);     // takes back all objects that are in use
  void ReleasePool(std::string_view id);  // destroys the pool; objects in use stay, and cannot be returned

  // ---- for callers outside this game ----
  void FreeAllPools();
  void ReleaseAllPools();

 private:
  struct Pool {
    bool limitedPool = false;
    Template prefab;
    std::vector<Ref<GameObject>> freeInstances;
    std::vector<Ref<GameObject>> busyInstances;  // the oldest is first
  };
  void Free(Pool& pool, GameObject& object);
  bool MayEnd() const;

  std::map<std::string, Pool, std::less<>> pools_;
};

struct PoolingObject {
  std::string m_ID;
  int count = 0;
  Template prefab;
};

// Creates the pools of its scene when it starts.
class PoolGenerator : public Component {
 public:
  std::vector<PoolingObject> poolingObjects;
  bool isLimited = false;

 protected:
  void OnStart() override;
};

}  // namespace game
