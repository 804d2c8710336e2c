#include "game/meta/saga/profiles/PlayerProfileView.h"

#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/meta/saga/profiles/PlayerProfile.h"

namespace game {

void PlayerProfileView::Show(const PlayerProfile& profile) {
  if (_picture) _picture->SetSprite(profile.Picture);
  if (_flag) _flag->Object().SetActive(profile.Country != nullptr);
  if (_flag && profile.Country) _flag->SetSprite(profile.Flag());
  if (_name) _name->SetText(profile.Name);
}

}  // namespace game
