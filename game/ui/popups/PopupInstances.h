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
  // The objects live below `host`.
  void Initialize(const PopupCatalog& popups, GameObject& host, std::unique_ptr<IPopupPrefabLoader> templates);

  struct Acquired {
    bool ready = false;  // otherwise ask again in the next frame
    std::optional<PopupInstance> instance = {};
    std::string error = "";  // when it is ready without an instance
  };
  Acquired Acquire(const PopupDefinition& definition, bool useCache = true);
  void ForgetLoad(const PopupDefinition& definition);           // nobody waits for it any more
  void Activate(PopupInstance& instance, bool isAboveAnother);  // its objects come onto the screen
  void Retain(PopupInstance instance);                          // or destroys it, as the catalog says
  int CountCached() const { return static_cast<int>(cache_.size()); }
  void Clear();

  void Prewarm(const PopupDefinition& definition, int count);  // throws when the catalog does not allow that many
  void WarmOne(const std::function<int(const PopupDefinition&)>& countOpen);  // for frames with nothing else to do

 private:
  struct PrefabLoad {
    std::unique_ptr<IPopupPrefabLoad> Operation;
    double StartedAt = 0;  // real time
  };
  std::optional<PopupInstance> TakeCached(const PopupDefinition& definition);
  PopupInstance Create(const PopupDefinition& definition, const Template& prefab);
  int CountCached(const PopupDefinition& definition) const;
  void Trim();
  void Warm(const PopupDefinition& definition, bool isLast);

  const PopupCatalog* catalog_ = nullptr;
  std::unique_ptr<IPopupPrefabLoader> loader_;
  Ref<GameObject> activeRoot_, cacheRoot_;
  std::map<std::string, PrefabLoad> loads_;            // under way, by path
  std::map<const PopupDefinition*, int> warmTargets_;  // those that are still to be made, in catalog order
  std::vector<PopupInstance> cache_;                   // the latest last
};

}  // namespace game
