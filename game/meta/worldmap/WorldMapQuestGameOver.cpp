/*
 * On every enabling, shows the flag of the quest being played, or hides the container if there is
 * none.
 */
#include "game/meta/worldmap/WorldMapQuestGameOver.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Picture.h"
#include "game/meta/worldmap/WorldV3QuestController.h"

namespace game {

void WorldMapQuestGameOver::OnEnabled() {
  const WorldV3ActiveQuestModel* const quest = WorldV3QuestController::PlayedQuest();
  GOContainer->SetActive(quest != nullptr);
  if (quest) flag->SetSprite(quest->country->Flag());
}

}  // namespace game
