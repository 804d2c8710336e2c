#include "game/meta/rewards/collections/SeasonalEventButton.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/config/RemoteConfigsLoader.h"
#include "game/meta/rewards/collections/SeasonalWordHunt.h"
#include "game/ui/popups/GamePopupRequests.h"

namespace game {

void SeasonalEventButton::OnStart() {
  button->Clicked.Add(this, [] { GamePopupRequests::Show(GamePopupRequests::SeasonalWordHunt); });
  SeasonalWordHunt::Changed.Add(this, &SeasonalEventButton::Refresh);
}

Routine SeasonalEventButton::Tick() {
  while (true) {
    Refresh();
    co_await RealSeconds(1);
  }
}

void SeasonalEventButton::Refresh() {
  const bool visible = RemoteConfigsLoader::IsInitialized() && SeasonalWordHunt::IsInProgress();
  content->SetActive(visible);
  if (visible) countdownText->SetText(SeasonalWordHunt::FormatRemaining(SeasonalWordHunt::RemainingTime()));
}

}  // namespace game
