#include "game/meta/saga/profiles/PlayerProfileView.h"

#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/meta/saga/profiles/PlayerProfile.h"

namespace game {

void PlayerProfileView::Show(const PlayerProfile& profile) {
  if (picture) picture->SetSprite(profile.Picture);
  if (flag) flag->Object().SetActive(profile.Country != nullptr);
  if (flag && profile.Country) flag->SetSprite(profile.Flag());
  if (name) name->SetText(profile.Name);
}

}  // namespace game
