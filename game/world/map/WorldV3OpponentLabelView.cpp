/*
 * Shows a rival's name and picture in a label, whose object is hidden once at the start and then
 * switched on or off.
 */
#include "game/world/map/WorldV3OpponentLabelView.h"

#include <utility>

#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/world/state/WorldV3StateModel.h"

namespace game {

void WorldV3OpponentLabelView::Initialize() {
  // The flag keeps a late OnStart from hiding a label that SetEnabled(true) has already shown.
  if (!std::exchange(isInitialized_, true)) Object().SetActive(false);
}
void WorldV3OpponentLabelView::SetEnabled(bool isEnabled) {
  Initialize();
  Object().SetActive(isEnabled);
}

void WorldV3OpponentLabelView::SetPlayer(const WorldV3PlayerModel& player, const std::string& label) {
  labelText->SetText(label);
  opponentNameText->SetText(player.playerName);
  profileImage->SetSprite(player.profilePicture);
  if (player.playerName.empty()) SetEnabled(false);
}

}  // namespace game
