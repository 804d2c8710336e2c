#include "game/run/flow/FTUEManager.h"

#include "base/Text.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/run/ball/mc.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/tower/Base.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

int FTUEManager::currentLvl() { return Base::levelNumber(); }
bool FTUEManager::IsActive() { return Config<FTUEvents>().MaxLevel >= currentLvl(); }

void FTUEManager::OnEnabled() {
  if (const Ref<mc> ball = Expected<mc>()) ball->OnBreakPlatform.Add(this, &FTUEManager::OnBreakPlatform);
  if (!SceneLoader::IsGameplayPrewarming()) OnLoadLevel();
}
void FTUEManager::OnDisabled() {
  if (const Ref<mc> ball = mc::Instance()) ball->OnBreakPlatform.Remove(this, &FTUEManager::OnBreakPlatform);
}

void FTUEManager::OnLoadLevel() {
  if (IsActive()) sdk::MorvikTevla::TrackCustomEventWithContext(Format("LevelLoaded:{}", currentLvl()), {});
}

void FTUEManager::OnBreakPlatform() {
  const Ref<mc> ball = mc::Instance();
  const int each = Config<FTUEvents>().EventEachPlatform;
  if (!IsActive() || !ball || each == 0) return;
  const int passed = ball->currentPlatformId + 1;
  if (passed % each != 0) return;
  sdk::MorvikTevla::TrackCustomEventWithContext(Format("LevelProgress:{}:{}", currentLvl(), passed / each), {});
}

}  // namespace game
