#include "game/run/hud/GameMainMenuManager.h"

#include "engine/scene/GameObject.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/SkinConfigs.h"
#include "game/common/helpers/Objects.h"

namespace game {

void GameMainMenuManager::OnStart() {
  isLevelStartUIEnabled_ = Config<LevelStartUIConfig>().enabled;
  ResetForNewLevel();
}

void GameMainMenuManager::ResetForNewLevel() {
  const LevelStartUIConfig& start = Config<LevelStartUIConfig>();
  if (isLevelStartUIEnabled_) {
    Show(settingsSimplerObject, start.settingsEnabled);
    Show(CoinCounterObject, start.coinWalletEnabled && Config<CurrencyConfig>().CoinsEnabled);
  } else if (Config<KWZCasualUIConfig>().IsSagaMapMainMenu) {
    Show(CoinCounterObject, false);
  }
}

}  // namespace game
