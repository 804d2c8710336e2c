#include "game/run/missions/MissionsPanel.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/popups/PopupView.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/missions/MissionButton.h"
#include "game/run/missions/MissionsDatas.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/missions/MissionsTab.h"

namespace game {

void MissionsPanel::OnCreated() {
  WhenClicked(closeButton, *this, [this] {
    if (const auto scenes = Expected<SceneLoader>(); scenes && scenes->LeaveScreenForHome()) return;
    if (const Ref<PopupView> popup = FindAbove<PopupView>()) return popup->RequestClose();
    if (const auto tab = First<MissionsTab>()) tab->CloseMissionTab(false);
  });
}

void MissionsPanel::Show(MissionsManager& missions, bool isFirstTime) {
  // Before missions are unlocked, all are shown locked.
  const bool hasAny = RefreshAllMissionButtons(missions) > 0 || !missions.featureActivated;
  if (!hasAny) {  // all are completed: restarts them
    LogInfo("[MissionsTab] No mission available");
    missions.missionsDatas->ResetAllSavedMissionDatas();
    missions.FetchMissions();
    RefreshAllMissionButtons(missions);
  }
  game::Show(introduction, hasAny);
  game::Show(allMissionCompletedVisual, !hasAny);
  game::Show(onboardingHandVisual, isFirstTime && hasAny);
}

int MissionsPanel::RefreshAllMissionButtons(MissionsManager& missions) {
  const KWZMissionConfig& config = Config<KWZMissionConfig>();
  const int reached = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL) + 1;
  const int level = reached < config.AppearLevel ? 0 : reached;  // until missions are unlocked, all are locked
  const auto& offered = missions.currentMissionSelection;
  auto locked = missions.missionsDatas->GetMultipleNextLockedMissions(3, level, true);
  // A mission that is still locked may be on offer, too.
  std::erase_if(locked, [&](Mission* mission) { return std::ranges::find(offered, mission) != offered.end(); });
  std::size_t shown = 0;
  for (const Ref<MissionButton>& button : allMissionButtons) {
    if (!button) continue;
    const std::size_t index = shown;
    const Mission* const mission = index < offered.size()                   ? offered[index]
                                   : index - offered.size() < locked.size() ? locked[index - offered.size()]
                                                                            : nullptr;
    button->Object().SetActive(mission != nullptr);
    if (!mission) continue;
    const bool isLocked = index >= offered.size() ||
                          (config.ShowCompleted && !config.IgnoreUnlockedAtLevel && level < mission->unlockedAtLevel);
    if (isLocked) {
      // No mission is unlocked before the feature.
      button->SetupLockedButton(std::max(mission->unlockedAtLevel, config.AppearLevel));
    } else {
      button->SetupButtonVisual(*mission, static_cast<int>(index));
    }
    ++shown;
  }
  return static_cast<int>(shown);
}

}  // namespace game
