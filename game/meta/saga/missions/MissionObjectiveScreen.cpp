#include "game/meta/saga/missions/MissionObjectiveScreen.h"

#include "base/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/meta/saga/missions/Mission.h"
#include "game/meta/saga/run/BoostersManager.h"
#include "game/texts/LocalizationManager.h"
#include "game/ui/popups/PopupView.h"

namespace game {

void MissionObjectiveScreen::OnCreated() {
  playButton->Clicked.Add(this, [this] { FindAbove<PopupView>()->RequestClose(); });
}

void MissionObjectiveScreen::Show(const Mission& mission, int objective) {
  const std::string what = LocalizationManager::GetString("MISSION_COLLECT", Format("{}", objective));
  task->SetText(what + " <sprite name=\"icons/gem-stone!\">");
  reward->SetSprite(BoostersManager::PictureOf(BoostersManager::BoosterFor(mission.rewardType)));
  rewardQuantity->SetText(Format("x{}", mission.rewardQuantity));
}

}  // namespace game
