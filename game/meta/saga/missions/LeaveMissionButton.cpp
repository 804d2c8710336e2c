#include "game/meta/saga/missions/LeaveMissionButton.h"

#include "engine/input/Input.h"
#include "engine/scene/GameObject.h"
#include "game/config/MissionConfigs.h"
#include "game/flow/TouchToStart.h"
#include "game/meta/saga/missions/MissionLevelScreenManager.h"
#include "game/ui/kits/Parts.h"
#include "game/ui/popups/PopupManager.h"

namespace game {

void LeaveMissionButton::OnCreated() {
  WhenClicked(Get<Button>(), *this, &LeaveMissionButton::LeaveMissionButtonClicked);
}
void LeaveMissionButton::OnEnabled() {
  if (!Config<KWZMissionConfig>().ShowLeaveMissionButton) Object().SetActive(false);
}
void LeaveMissionButton::OnFrame() {
  if (PopupManager::LeavesBackKey() && !TouchToStart::IsLevelHidden() && Input::TakeBackPress()) {
    LeaveMissionButtonClicked();
  }
}
void LeaveMissionButton::LeaveMissionButtonClicked() {
  if (const auto mission = MissionLevelScreenManager::Instance()) mission->QuitCurrentMission();
}

}  // namespace game
