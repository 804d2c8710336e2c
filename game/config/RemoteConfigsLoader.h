#pragma once
#include "base/Event.h"
#include "game/Game.h"

namespace game {
struct RemoteConfigsData;

// Fills the records of the configuration with what the remote configuration says, once, when the services are up.
// Until then, and without a loader, every record has its defaults. Game code reads records with Config (Config.h).
class RemoteConfigsLoader : public Component {
 public:
  inline static Event<> OnInitialized;  // once, right after the load; who may come later asks IsInitialized first

  static Ref<RemoteConfigsLoader> Instance();
  static bool IsInitialized();
  static const RemoteConfigsData& Data();
  static RemoteConfigsData& DataToChange();  // for SetConfig

 protected:
  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void InitializeConfigs();
};

}  // namespace game
