#include "spare/world/WorldV3PlayerProfileView.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Picture.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/map/WorldV3PlayerProfilePictureController.h"

namespace game {

void WorldV3PlayerProfileView::OnEnabled() {
  playerPic->Object().SetActive(WorldV3Controller::IsActive());
  SetPic();
}
void WorldV3PlayerProfileView::SetPic() {
  if (const auto pictures = WorldV3PlayerProfilePictureController::Instance()) {
    playerPic->SetSprite(pictures->GetUserProfilePicture());
  }
}

}  // namespace game
