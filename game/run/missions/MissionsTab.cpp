#include "game/run/missions/MissionsTab.h"

#include <utility>

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/ball/mc.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/missions/MissionsPanel.h"
#include "game/run/navbarandclouds/NavBarCanvasSwitcher.h"
#include "game/run/navbarandclouds/NavBarManager.h"

namespace game {
using Keys = PlayerPrefsKeys;

void MissionsTab::OpenMissionTab() {
  const Ref<MissionsManager> missions = MissionsManager::Instance();
  if (!missions || !missions->missionsDatas) return;
  const auto opened = [this](MissionsPanel& list) { ShowMissions(list); };
  const bool isPopup = ScenePopupBindings::Show<MissionsPanel>(*this, popup, opened);
  const auto request = ScenePopupBindings::HandleFor(*this, popup);
  // Completed is also raised if the popup was never shown.
  if (request) request->Completed.Add(this, [this](PopupHandle&) { TabClosed(); });
  if (isPopup ? !request : !panel) return;
  OnMissionTabStatusChanged.Raise(true);
  if (isPopup) return;
  panel->Object().SetActive(true);
  ShowMissions(*panel);
}

void MissionsTab::ShowMissions(MissionsPanel& list) {
  const Ref<MissionsManager> missions = Expected<MissionsManager>();
  if (!missions) return;
  missionTabOpen = true;
  missions->RefreshFeatureAvailability();
  if (missions->featureActivated && missions->currentMissionSelection.empty()) missions->FetchMissions();
  RefreshNewMissionSign();
  Preferences::Delete(Keys::MISSION_FORCE_NEW_MISSION_FEEDBACK);
  list.Show(*missions, Preferences::GetInt(Keys::MISSION_TAB_ONBOARDED) == 0);
  Preferences::Set(Keys::MISSION_TAB_ONBOARDED, 1);
  if (const Ref<NavBarManager> bar = Expected<NavBarManager>()) bar->SetFocusOn(NavBarButtonType::Challenges, false);
}

void MissionsTab::CloseMissionTab(bool lockNavBarFocus) {
  const bool wasOpen = std::exchange(missionTabOpen, false);
  const bool isPopup = ScenePopupBindings::Hide(*this, popup);  // also if the popup is still queued
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  if (bar && wasOpen && !lockNavBarFocus) bar->GiveFocusBack();
  if (isPopup || !panel || !wasOpen) return;
  panel->Object().SetActive(false);
  OnMissionTabStatusChanged.Raise(false);
}

void MissionsTab::TabClosed() {
  CloseMissionTab(false);
  OnMissionTabStatusChanged.Raise(false);
}

void MissionsTab::RefreshNewMissionSign(bool reports) {
  const Ref<MissionsManager> missions = MissionsManager::Instance();
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  if (!missions || !missions->featureActivated || !bar || !bar->canvasSwitcher) return;
  const bool isOrdinaryLevel = LevelChoice::Type() == LevelType::NORMAL;
  if (!missionTabOpen && !isOrdinaryLevel) return;
  // IsThereNewMission also reports a new mission to analytics, so it is called even while the tab is open.
  const bool isNew = isOrdinaryLevel && missions->IsThereNewMission(reports);
  const Ref<GameObject> sign = bar->canvasSwitcher->Active().newChallengeAvailableObject;
  if (sign) sign->SetActive(isNew && !missionTabOpen);
}

}  // namespace game
