#pragma once
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "game/ui/popups/PopupInstance.h"
#include "game/ui/popups/PopupPrefabLoader.h"

namespace game {
struct PopupCatalog;

// Makes the objects of popups, and keeps those of closed ones so that they open at once the next time.
class PopupInstances {
 public:
  using CountInUse = std::function<int(const PopupDefinition&)>;  // that load or are on the screen

  // The objects live below `host`.
  void Initialize(const PopupCatalog& popups, GameObject& host, std::unique_ptr<IPopupPrefabLoader> templates,
                  CountInUse countInUse);

  struct Acquired {
    bool ready = false;  // otherwise ask again in the next frame
    std::optional<PopupInstance> instance = {};
    std::string error = "";  // when it is ready without an instance
  };
  Acquired TryAcquire(const PopupDefinition& definition, bool useCache = true);
  void Activate(PopupInstance& instance, float dimming);  // its objects come onto the screen
  void Retain(PopupInstance instance);                    // or destroys it, as the catalog says
  std::uint64_t NextNumber() { return ++sequence_; }      // for requests and what is put away, in one order
  int CountCached() const { return static_cast<int>(cache_.size()); }
  void ClearCache(bool keepsForPrewarming);       // with the templates, as the next one
  void DropUnusedLoads(bool keepsForPrewarming);  // templates that no popup needs any more

  void Prewarm(const PopupDefinition& definition, int count);  // throws when the catalog does not allow that many
  void WarmOneInstance();                                      // for frames with nothing else to do

 private:
  struct PrefabLoad {
    std::unique_ptr<IPopupPrefabLoad> Operation;
    double StartedAt = 0;  // as the deadlines of requests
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
  std::map<std::string, PrefabLoad> loads_;            // by path; those that are done serve the next instance, too
  std::map<const PopupDefinition*, int> warmTargets_;  // those that are still to be made, in catalog order
  std::vector<PopupInstance> cache_;                   // the latest last
  std::uint64_t sequence_ = 0;
};

}  // namespace game
