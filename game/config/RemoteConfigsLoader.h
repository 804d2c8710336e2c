#pragma once
#include <string>

#include "base/Event.h"
#include "game/Game.h"
#include "game/kits/BaseSceneManager.h"

namespace sdk {
struct MorvikTevlaInitCallbackResult;
}

namespace game {
struct RemoteConfigsData;

// Fills the configuration with the items of the remote tuning, once, when the SDK has started. Until then, and without
// a loader, every record has its defaults. Game code reads records with Config (Config.h).
class RemoteConfigsLoader : public BaseSceneManager<RemoteConfigsLoader> {
 public:
  inline static Event<> OnInitialized;  // once, right after the load; who may come later asks IsInitialized first

  inline static std::string WorldTable = "tables/world.json";  // in assets: the numbers of the world map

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
