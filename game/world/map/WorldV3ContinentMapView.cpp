/*
 * Shows which continents are closed and plays the opening of a new one. UpdateView draws the state
 * before the news: the bar lacks the newest country, and a continent about to open is still
 * locked. TryPlayContinentProgressAndUnlockAnimation then flies the flag and, if an unlock is
 * pending in WorldOpenModel, runs the celebration, which lights up the countries one by one and
 * moves the HUD on to the next goal. Redrawing stops these routines, so UpdateView also restores
 * what they may have left half done.
 */
#include "game/world/map/WorldV3ContinentMapView.h"

#include <algorithm>

#include "engine/audio/Sound.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "game/common/helpers/Objects.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/widgets/Confetti.h"
#include "game/world/map/WorldV3ContinentHudView.h"
#include "game/world/map/WorldV3CountryView.h"
#include "game/world/map/WorldV3HapticsController.h"
#include "game/world/map/WorldV3MapView.h"

namespace game {

using Continents = WorldV3ContinentSegmentationController;

// A country counts only after it was shown as taken. A continent that has just opened is still shown closed.
void WorldV3ContinentMapView::UpdateView() {
  // Routines stop first. The banner, clouds and glow are then reset by hand, because a celebration
  // cut short never reaches the lines that do it.
  StopRoutines();
  FinishTweens(continentHudView);  // stops a flying flag
  banner->Object().SetActive(false);
  SetActiveAll(cloudDecorations, true);
  mapView->sights->GlowAround(nullptr);
  const auto continents = Continents::IfActive();
  ShowHud();
  // A reference, so the reset below also clears the unlock in WorldOpenModel, and the animation
  // that follows finds nothing to open.
  auto& pending = WorldOpenModel.unlockContinent;
  if (!continents || (pending && !pending->continent)) pending.reset();
  for (const auto& country : mapView->AllCountries()) {
    const WorldV3CountryModel& model = country->CountryModel();
    const bool isOpen = !continents || continents->IsCountryUnlocked(model);
    // The pending continent may already count as unlocked, yet its countries stay locked here
    // until PlayContinentUnlockAnimation lights them up.
    country->SetLockedAsContinent(!isOpen || (pending && model.Continent == pending->continent));
    if (country->IsLockedAsContinent()) country->SetProfilePictureEnabled(false);
  }
  if (!continents) return mapView->sights->ShowLock(nullptr);
  const auto* const next = pending ? pending->continent : continents->GetNextUnlockableContinent();
  const int total = pending ? pending->targetCount : continents->GetTargetCountryCount();
  const bool isNew = WorldOpenModel.openType == WorldV3WorldOpenTypes::Choose ||
                     WorldOpenModel.openType == WorldV3WorldOpenTypes::RewardForLastQuest;
  // A pending unlock starts one short of its goal: a target of 8 shows 7/8, and the flag completes
  // it. Otherwise a new country is taken off again, so a count of 5 shows 4. The max below keeps a
  // count of 0 from becoming -1.
  const int current = pending ? total - 1 : continents->GetCurrentCountryCount() - (isNew ? 1 : 0);
  mapView->sights->ShowLock(next);
  continentHudView->SetContinent(next);
  continentHudView->SetProgress(std::max(current, 0), total, false);
  continentHudView->ResetCompletedState();
}

void WorldV3ContinentMapView::ShowHud() {
  const bool isNeeded = static_cast<bool>(Continents::IfActive());
  continentHudView->SetEnabled(isNeeded);
  // Earlier animations may have left the bar slid away, so it is put back in its visible place
  // without a slide.
  if (isNeeded) continentHudView->ToggleShow(true, false);
}

void WorldV3ContinentMapView::SetContinentHudToCurrent() {
  const auto continents = Continents::IfActive();
  if (!continents) return;
  const WorldV3ContinentModel* const next = continents->GetNextUnlockableContinent();
  mapView->sights->ShowLock(next);
  continentHudView->SetContinent(next);
  continentHudView->SetProgress(continents->GetCurrentCountryCount(), continents->GetTargetCountryCount(), true);
  // Comes last, since it judges by the continent and the count set just before.
  continentHudView->ResetCompletedState();
}

Routine WorldV3ContinentMapView::TryPlayContinentProgressAndUnlockAnimation(const WorldV3CountryView* country,
                                                                            bool hideAfter) {
  const auto continents = Continents::IfActive();
  if (!continents) co_return;
  // A copy, because WorldOpenModel may change during the waits below.
  const auto pending = WorldOpenModel.unlockContinent;
  sound->PlayOnce("REWARD_FLY");
  // The country is needed here whenever continents are active, so it must not be null then.
  co_await continentHudView->AnimateProgressTo(pending ? pending->currentCount : continents->GetCurrentCountryCount(),
                                               *country);
  if (pending) {
    co_await Seconds(0.3);
    co_await PlayContinentUnlock(*pending);
    ContinentUnlockFinish.Raise();
    co_await NextFrame();  // a subscriber may close or redraw the map, which stops this routine
  }
  if (!hideAfter) co_return;
  // After an unlock the bar has just come back with the next goal; this gives the player a moment
  // to see it before it leaves.
  co_await Seconds(0.3);
  co_await continentHudView->ToggleShow(false, true);
}

// Lights up the continent, seen from far above.
Routine WorldV3ContinentMapView::PlayContinentUnlock(WorldV3PendingContinentUnlockModel pending) {
  // The model is passed by value, so the routine keeps its own copy across all its waits.
  SetActiveAll(cloudDecorations, false);
  sound->PlayOnce("REWARD_SHOW");
  co_await continentHudView->PlayCompletedAnimation();
  co_await Seconds(0.2);
  mapView->sights->ShowLock(nullptr);
  mapView->sights->GlowAround(pending.continent);
  std::vector<Vec2> points;
  for (const WorldV3CountryModel* country : pending.continent->Countries()) {
    points.push_back(WorldV3Outlines::OnMap(country->position));
  }
  // The countries light up only after the zoom and a further 1.5 s, so the player sees the
  // continent closed first.
  co_await mapView->camera->ZoomOutToOverview(points, mapView->aroundChoice);
  co_await Seconds(1.5);
  co_await PlayContinentUnlockAnimation(pending);
  // Not awaited: the glow ends while the banner is already appearing.
  CallAfter(this, Seconds(0.3), [this] { mapView->sights->GlowAround(nullptr); });
  bannerTitleText->SetText(LocalizationManager::GetString("CONTINENT_UNLOCKED", pending.continent->Title()));
  banner->Object().SetActive(true);
  // The fade at the end of an earlier celebration leaves the banner at alpha 0.
  banner->SetAlpha(1);
  banner->Place().ScaleTo(0, 0.35f).Backwards().Ease(Ease::OutBack).Play(this);
  // The bar slides out unawaited and stays away during the banner, so its text and count can
  // change out of sight before it slides back in.
  continentHudView->ToggleShow(false, true);
  co_await Seconds(0.1);
  confettiScreenspace->Play();
  sound->PlayOnce("JACKPOT");
  WorldV3HapticsController::PlayHighlight();
  co_await Seconds(4.5);
  co_await banner->FadeTo(0, 0.2f).Play(this).Ended();
  banner->Object().SetActive(false);
  SetContinentHudToCurrent();
  continentHudView->ToggleShow(true, true);
  co_await mapView->camera->ZoomBackIn();
  SetActiveAll(cloudDecorations, true);
}

Routine WorldV3ContinentMapView::PlayContinentUnlockAnimation(WorldV3PendingContinentUnlockModel pending) {
  WorldV3Countries countries = pending.continent->Countries();
  // Sorts a copy by distance on the globe from mapCenterPosition, nearest first.
  std::ranges::sort(countries, {}, [this](const WorldV3CountryModel* country) {
    return WayOnGlobe(mapCenterPosition, country->position).Length();
  });
  // Each country has a fixed time slot, so late frames don't add up. With a delay of 0.05 s and a
  // frame that comes 0.1 s after the first country, the second and third light up together.
  double next = Clock::GameTime();  // in a slow frame, several countries light up
  for (const WorldV3CountryModel* country : countries) {
    if (next > Clock::GameTime()) co_await Seconds(next - Clock::GameTime());
    if (WorldV3CountryView* const view = mapView->GetCountryView(country)) mapView->LightUp(*view);
    // The slot passes even if the country has no view.
    next += continentUnlockStaggerDelay;
  }
  // Lasts until 0.4 s after the next free slot, so the last country has time to light up before
  // the banner comes.
  co_await Seconds(next + 0.4 - Clock::GameTime());
}

}  // namespace game
