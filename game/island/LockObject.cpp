#include "game/island/LockObject.h"

#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/tabs/NavBarLegacyGenericButton.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/world/WorldMapController.h"

namespace game {

static int MaxLevel() { return Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL); }
static std::string ReachLevel(int index) { return Format(LocalizationManager::GetString("REACH_LEVEL"), index + 1); }

void LockObject::OnEnabled() {
  fade_.Stop();
  lockToolTip->SetAlpha(0);
  lockToolTip->SetBlocksTouches(false);
  lockObject->SetActive(!IsUnlocked());
  if (!IsOffered()) Object().SetActive(false);
}
void LockObject::OnDisabled() {
  if (const auto bar = Expected<NavBarManager>()) bar->HideMasterButton();
}

void LockObject::OnLock() {
  if (!IsOffered()) return;
  fade_.Stop();
  if (IsUnlocked()) {
    lockObject->SetActive(false);
    lockToolTip->SetAlpha(0);
    return Get<NavBarLegacyGenericButton>()->ButtonPressed();
  }
  lockToolTipText->SetText(Condition());
  lockToolTip->Object().SetActive(true);
  lockToolTip->SetAlpha(1);
  // The delay leaves the player time to read the text.
  fade_ = lockToolTip->FadeTo(0, 1).Ease(Ease::InCubic).Delay(0.5f).InRealTime().Play(this);
}

// ---- the second mode ----

bool LockObject::IsOffered() const { return Config<VortelMasterConfig>().IsMasterEnabled; }
bool LockObject::IsUnlocked() const {
  return IsOffered() && MaxLevel() >= Config<VortelMasterConfig>().masterUnlockLevel;
}
std::string LockObject::Condition() const { return ReachLevel(Config<VortelMasterConfig>().masterUnlockLevel); }

// ---- the world ----

bool LockObjectWM::IsOffered() const { return Config<VortelWorldMapConfig>().IsWorldMapEnabled; }
bool LockObjectWM::IsUnlocked() const {
  return IsOffered() &&
         WorldMapController::GetCompletedCountryCount() >= Config<VortelWorldMapConfig>().worldMapUnlockCount;
}
std::string LockObjectWM::Condition() const {
  const VortelWorldMapConfig& world = Config<VortelWorldMapConfig>();
  if (MaxLevel() < world.worldMapUnlockLevel) return ReachLevel(world.worldMapUnlockLevel);
  return Format(LocalizationManager::GetString("FILL_COUNTRIES"), world.worldMapUnlockCount);
}

}  // namespace game
