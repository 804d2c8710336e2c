#include "game/home/wordhuntpopups/SeasonalEventButton.h"

#include "engine/platform/ForegroundSeconds.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/helpers/Expected.h"
#include "game/home/wordhuntpopups/SeasonalWordHuntPopupView.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/lettersandwords/SeasonalWordHunt.h"

namespace game {

void SeasonalEventButton::OnStart() { button->Clicked.Add(this, &SeasonalEventButton::OnClicked); }

void SeasonalEventButton::OnEnabled() {
  SeasonalWordHunt::Changed.Add(this, &SeasonalEventButton::Refresh);
  RemoteConfigsLoader::OnInitialized.Add(this, &SeasonalEventButton::Refresh);
  if (const Ref<SceneLoader> scenes = Expected<SceneLoader>()) {
    scenes->OnSagaMapActiveChanged.Add(this, &SeasonalEventButton::OnSagaMapActiveChanged);
  }
  StartRoutine(Tick());
}

void SeasonalEventButton::OnDisabled() {
  StopRoutines();
  SeasonalWordHunt::Changed.Remove(this, &SeasonalEventButton::Refresh);
  RemoteConfigsLoader::OnInitialized.Remove(this, &SeasonalEventButton::Refresh);
  if (const Ref<SceneLoader> scenes = SceneLoader::Instance()) {
    scenes->OnSagaMapActiveChanged.Remove(this, &SeasonalEventButton::OnSagaMapActiveChanged);
  }
}

void SeasonalEventButton::OnSagaMapActiveChanged(bool active) {
  if (active) Refresh();
}

void SeasonalEventButton::OnClicked() { GamePopupRequests::Show(SeasonalWordHuntPopupView::PopupId); }

Routine SeasonalEventButton::Tick() {
  Refresh();
  for (;;) {
    co_await ForegroundSeconds(1);
    const bool wasSeen = content->IsActive();
    Refresh();
    if (content->IsActive() != wasSeen) Graphics::Dissolve(0.2f);  // the season has begun or ended
  }
}

void SeasonalEventButton::Refresh() {
  const bool visible = RemoteConfigsLoader::IsInitialized() && SeasonalWordHunt::IsInProgress();
  content->SetActive(visible);
  if (!visible) return;
  const SeasonalWordHuntData::EventEntry* const entry = SeasonalWordHunt::ActiveEntry();
  if (icon && entry && !entry->hudIcon.empty()) icon->SetSprite(entry->hudIcon);
  if (countdownText) countdownText->SetText(SeasonalWordHunt::FormatRemaining(SeasonalWordHunt::RemainingTime()));
  if (completedTick) completedTick->SetActive(SeasonalWordHunt::IsCompleted());
}

}  // namespace game
