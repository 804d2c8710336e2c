#include "game/meta/saga/missions/MissionNavBarButton.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/config/MetaConfigs.h"
#include "game/meta/saga/missions/MissionsManager.h"

namespace game {
constexpr const char* wasShown = "MissionNavBarButton";

void MissionNavBarButton::CheckForNavBarMissionButton() {
  if (lockEnable || !Config<KWZMissionConfig>().Mission) return;
  lockEnable = Preferences::GetInt(wasShown) == 1;
  if (!lockEnable) {
    const Ref<MissionsManager> missions = MissionsManager::Instance();
    if (!missions) return;
    lockEnable = missions->featureActivated;
    if (lockEnable) Preferences::Set(wasShown, 1);
  }
  challengesButton->SetActive(lockEnable);
}

}  // namespace game
