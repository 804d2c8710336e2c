#pragma once
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "game/parts/popups/PopupInstance.h"
#include "game/parts/popups/PopupPrefabLoader.h"

namespace game {
struct PopupCatalog;

// Creates the objects of popups, and caches those of closed popups so that they open faster the next time.
class PopupInstances {
 public:
  using CountInUse = std::function<int(const PopupDefinition&)>;  // counts popups that are loading or on the screen

  // Call it once, before all other functions. The objects of popups are created below `host`. If `templates` is null,
  // the templates of popups are found by their names.
  void Initialize(const PopupCatalog& popups, GameObject& host, std::unique_ptr<IPopupPrefabLoader> templates,
                  CountInUse countInUse);

  struct Acquired {
    bool ready = false;  // if false, call again in the next frame
    std::optional<PopupInstance> instance = {};
    std::string error = "";  // set if ready without an instance
  };
  Acquired TryAcquire(const PopupDefinition& definition, bool useCache = true);
  // Moves the instance from the cache to the open popups and paints its backdrop. `dimming` multiplies the opacity of a
  // Dimmed backdrop. The caller then activates the objects.
  void Activate(PopupInstance& instance, float dimming);
  void Retain(PopupInstance instance);                // caches or destroys the instance, as the catalog says
  std::uint64_t NextNumber() { return ++sequence_; }  // higher at each call; for requests and cached instances
  int CountCached() const { return static_cast<int>(cache_.size()); }
  // `keepsForPrewarming`: keeps the templates from which WarmOneInstance will still create instances.
  void ClearCache(bool keepsForPrewarming);       // destroys the cached instances, then calls DropUnusedLoads
  void DropUnusedLoads(bool keepsForPrewarming);  // unloads templates that no popup needs

  // Lets WarmOneInstance create instances until there are `count`, including open popups. Throws if the catalog does
  // not allow so many.
  void Prewarm(const PopupDefinition& definition, int count);
  void WarmOneInstance();  // call it in frames without other work

 private:
  struct PrefabLoad {
    std::unique_ptr<IPopupPrefabLoad> Operation;
    double StartedAt = 0;  // Clock::ForegroundTime
  };
  std::optional<PopupInstance> TakeCached(const PopupDefinition& definition);
  PopupInstance CreateInstance(const PopupDefinition& definition, const Template& prefab);
  int CountCached(const PopupDefinition& definition) const;
  void TrimCache();
  void Warm(const PopupDefinition& definition, bool isLast);

  const PopupCatalog* catalog_ = nullptr;
  std::unique_ptr<IPopupPrefabLoader> loader_;
  Ref<GameObject> activeRoot_, cacheRoot_;
  CountInUse countInUse_;
  std::map<std::string, PrefabLoad> loads_;            // by path; finished loads are reused for later instances
  std::map<const PopupDefinition*, int> warmTargets_;  // kinds that still need instances, in catalog order
  std::vector<PopupInstance> cache_;                   // most recently used last
  std::uint64_t sequence_ = 0;
};

}  // namespace game
