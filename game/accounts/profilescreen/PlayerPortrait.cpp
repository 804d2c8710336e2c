#include "game/accounts/profilescreen/PlayerPortrait.h"

#include "engine/ui/Picture.h"
#include "game/accounts/profilescreen/PlayerProfileStats.h"
#include "game/home/leagues/League.h"
#include "game/parts/namesandphotos/PlayerProfileData.h"

namespace game {

void PlayerPortrait::OnEnabled() {
  PlayerProfileData::Changed.Add(this, &PlayerPortrait::Refresh);
  Refresh();
}
void PlayerPortrait::OnDisabled() { PlayerProfileData::Changed.Remove(this, &PlayerPortrait::Refresh); }

void PlayerPortrait::Refresh() {
  const std::string own = PlayerProfileData::GetPicture();
  picture->SetSprite(own.empty() ? placeholder : own);
  frame->SetColor(Color::Hex(PlayerProfileStats::CurrentLeague().pictureFrameColor));
}

}  // namespace game
