#include "game/home/races/RaceModePopupStart.h"

#include "game/parts/namesandphotos/PlayerProfile.h"
#include "game/parts/namesandphotos/PlayerProfileView.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/widgets/Parts.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

void RaceModePopupStart::OnCreated() {
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this,
                                                   [this](bool isLoaded) { SetInteractable(playWithVideo, isLoaded); });
}

void RaceModePopupStart::SetupStarUI(const Offer& offer) {
  Show(playWithVideo, offer.needsVideo);
  Show(playFree, !offer.needsVideo);
  SetText(ui_raceLevelText, LocalizationManager::GetString("LEVEL", std::to_string(offer.goal + 1)));
  if (player) player->Show(offer.player);
  if (racers.size() < offer.rivals.size()) {
    return LogWarning("[RaceModePopupStart] Not enough Racer UI on StartUI for player count");
  }
  for (std::size_t i = 0; i < offer.rivals.size(); ++i) {
    if (racers[i]) racers[i]->Show(offer.rivals[i]);
  }
}

}  // namespace game
