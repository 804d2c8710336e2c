#pragma once
#include <string>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/BaseSceneManager.h"

namespace sdk {
struct MorvikTevlaInitCallbackResult;
}

namespace game {
struct RemoteConfigsData;

// Fills the configuration with the items of the remote tuning, once, when the SDK has started or failed to start.
// Before that, and without a loader, the records have their defaults. Most numbers of the world map are not part of the
// remote tuning: the loader reads them from `WorldTable` when it is created.
class RemoteConfigsLoader : public BaseSceneManager<RemoteConfigsLoader> {
 public:
  // Raised once, after the records are loaded; late subscribers check IsInitialized first.
  inline static Event<> OnInitialized;

  inline static std::string WorldTable = "tables/world/world.json";

  static const RemoteConfigsData& Data();  // all records
  static bool IsInitialized();

 protected:
  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnMorvikTevlaInitFinished(const sdk::MorvikTevlaInitCallbackResult& result);

  bool initialized_ = false;
};

}  // namespace game
