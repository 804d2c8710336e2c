/*
 * Lets the player quit the mission with a button or the back key, both of which end in
 * MissionLevelScreenManager::QuitCurrentMission.
 */
#include "game/run/missions/LeaveMissionButton.h"

#include "engine/input/Input.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/controls/TouchToStart.h"
#include "game/run/missions/MissionLevelScreenManager.h"

namespace game {

void LeaveMissionButton::OnCreated() {
  WhenClicked(Get<Button>(), *this, &LeaveMissionButton::LeaveMissionButtonClicked);
}
void LeaveMissionButton::OnEnabled() {
  if (!Config<KWZMissionConfig>().ShowLeaveMissionButton) Object().SetActive(false);
}
void LeaveMissionButton::OnFrame() {
  // The press is asked for last, so it is not taken while a popup claims the back key or the level
  // is hidden.
  if (PopupManager::LeavesBackKey() && !TouchToStart::IsLevelHidden() && Input::TakeBackPress()) {
    LeaveMissionButtonClicked();
  }
}
void LeaveMissionButton::LeaveMissionButtonClicked() {
  if (const auto mission = Expected<MissionLevelScreenManager>()) mission->QuitCurrentMission();
}

}  // namespace game
