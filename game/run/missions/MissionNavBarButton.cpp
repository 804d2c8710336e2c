#include "game/run/missions/MissionNavBarButton.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/run/missions/MissionsManager.h"

namespace game {
constexpr const char* wasShown = PlayerPrefsKeys::MISSION_NAVBAR_BUTTON;

void MissionNavBarButton::CheckForNavBarMissionButton() {
  if (lockEnable_ || !Config<KWZMissionConfig>().Mission) return;
  lockEnable_ = Preferences::GetInt(wasShown) == 1;
  if (!lockEnable_) {
    const Ref<MissionsManager> missions = MissionsManager::Instance();
    if (!missions) return;
    lockEnable_ = missions->featureActivated;
    if (lockEnable_) Preferences::Set(wasShown, 1);
  }
  for (const Ref<GameObject>& button : {challengesButton, comingSoonButton}) {
    if (button) button->SetActive(lockEnable_);
  }
}

}  // namespace game
