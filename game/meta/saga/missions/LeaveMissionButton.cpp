#include "game/meta/saga/missions/LeaveMissionButton.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "game/config/MissionConfigs.h"
#include "game/meta/saga/missions/MissionLevelScreenManager.h"

namespace game {

void LeaveMissionButton::OnCreated() {
  Get<Button>()->Clicked.Add(this, &LeaveMissionButton::LeaveMissionButtonClicked);
}
void LeaveMissionButton::OnEnabled() {
  if (!Config<KWZMissionConfig>().ShowLeaveMissionButton) Object().SetActive(false);
}
void LeaveMissionButton::LeaveMissionButtonClicked() {
  if (const auto mission = MissionLevelScreenManager::Instance()) mission->QuitCurrentMission();
}

}  // namespace game
