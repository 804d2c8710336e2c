/*
 * Carries out the single tasks that Preload runs before the first screen. Preload waits for the
 * end of each Execute, so whatever a task awaits also delays the map. Tasks that need an object
 * from the scene end at once if it is missing. LoadSecondMode runs after the blocking stage and
 * can therefore read configuration for which a blocking task has waited.
 */
#include "game/home/startup/PreloadAction.h"

#include <algorithm>

#include "base/Letters.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/TextBlock.h"
#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/helpers/Expected.h"
#include "game/home/reminders/NotificationManager.h"
#include "game/parts/islanddata/EconomyAdaptor.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/RaidDataAdaptor.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/effects/ParticleEffects.h"

namespace game {

// Has no time limit: later blocking actions and the map wait until the configuration is
// initialized.
Routine WaitForRemoteConfigsInitialization::Execute() {
  while (!RemoteConfigsLoader::IsInitialized()) co_await NextFrame();
}

Routine WarmCelebrationEffect::Execute() {
  const Ref<Camera> camera = First<Camera>();
  if (!effect || !camera) co_return;
  const Vec3 place = camera->Place().Position() + camera->Place().Forward() * cameraDistance;
  const Ref<GameObject> shown = effect.Copy(nullptr, {.position = place});
  PlayAll(*shown);
  for (int frame = 0; frame < frames; ++frame) co_await NextFrame();
  // The copy may have been destroyed during the frames above, hence the check.
  if (shown) shown->Destroy();
}

Routine LoadSkinDatabase::Execute() {
  if (const Ref<SkinDatabase> skins = Expected<SkinDatabase>()) co_await skins->LoadRoutine();
}

Routine LoadSecondMode::Execute() {
  const VortelMasterConfig& config = Config<VortelMasterConfig>();
  const VortelMasterAutoplayConfig& autoplay = Config<VortelMasterAutoplayConfig>();
  const bool hasOwnEconomy = autoplay.IsAutoplayEnabled && autoplay.IsOverrideEconomy;
  // An economyID of "a" becomes "a_no" only if both autoplay flags are set.
  EconomyAdaptor::Instance().SetCurrentEconomy(config.economyID + (hasOwnEconomy ? "_no" : ""));
  RaidDataAdaptor::Instance().SetCurrentRaidData(config.raidDataID);

  const auto isUnderWay = [](const std::string& tutorial) { return !tutorial.empty() && tutorial != "DONE"; };
  PlayerInfo& player = PlayerInfo::Instance();
  player.LoadData(false);
  if (isUnderWay(player.towerTutorial)) player.ResetAllData();
  // Read after a possible reset, so this sees what ResetAllData has left. An empty value and
  // "DONE" both count as not under way.
  if (isUnderWay(player.attackTutorial)) player.LoadData(true);
  player.IsAutoplayEnabled = autoplay.IsAutoplayEnabled;

  const int island = player.currentTowerLevel + 1;
  // The comparison is strict: with an unlock level of 3, island 3 still needs a playCount above 0,
  // but island 4 does not.
  const bool mayCollect = config.betMultiplierUnlockLevel < island || player.playCount > 0;
  if (island >= config.symbolEventUnlockLevel && mayCollect) SymbolCollectionEvent::Instance().Unlock();
  co_return;
}

Routine WarmTmpFonts::Execute() {
  // At least 1, because a step of 0 would never end the loop below. The default 39 characters at
  // 13 a frame take three frames per font.
  const auto step = static_cast<std::size_t>(std::max(charactersPerFrame, 1));
  const std::vector<std::string> letters = base::SplitLetters(characters);
  for (const std::string& font : fonts) {
    if (font.empty()) continue;
    for (std::size_t start = 0; start < letters.size(); start += step) {
      std::string some;
      for (std::size_t i = start; i < std::min(start + step, letters.size()); ++i) some += letters[i];
      TextBlock::Measure(TextBlock::Plain(some), {.font = font});
      co_await NextFrame();
    }
  }
}

Routine InitializeMobileNotifications::Execute() {
  if (const Ref<NotificationManager> notifications = Expected<NotificationManager>()) {
    Routines::Start(notifications->Initialize(), notifications.Get());
  }
  co_return;
}

}  // namespace game
