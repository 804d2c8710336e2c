/*
 * Fills picture, flag and name from a profile, passing over what is not placed; a profile without
 * a country hides the flag.
 */
#include "game/meta/saga/RacerView.h"

#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/meta/saga/PlayerProfile.h"

namespace game {

void RacerView::Show(const PlayerProfile& profile) {
  if (picture) picture->SetSprite(profile.Picture);
  if (flag) flag->Object().SetActive(profile.Country != nullptr);
  if (flag && profile.Country) flag->SetSprite(profile.Flag());
  if (racerName) racerName->SetText(profile.Name);
}

}  // namespace game
