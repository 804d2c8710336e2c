#include "game/meta/saga/race/RaceModePopupStart.h"

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/meta/saga/profiles/PlayerProfile.h"
#include "game/meta/saga/profiles/PlayerProfileView.h"
#include "game/texts/LocalizationManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

void RaceModePopupStart::OnCreated() {
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this,
                                                   [this](bool isLoaded) { playWithVideo->SetInteractable(isLoaded); });
}

void RaceModePopupStart::SetupStarUI(const Offer& offer) {
  playWithVideo->Object().SetActive(offer.needsVideo);
  playFree->Object().SetActive(!offer.needsVideo);
  ui_raceLevelText->SetText(LocalizationManager::GetString("LEVEL", std::to_string(offer.goal + 1)));
  player->Show(offer.player);
  if (racers.size() < offer.rivals.size()) {
    return LogWarning("[RaceModePopupStart] Not enough Racer UI on StartUI for player count");
  }
  for (std::size_t i = 0; i < offer.rivals.size(); ++i) racers[i]->Show(offer.rivals[i]);
}

}  // namespace game
