/*
 * Opens and closes the world map and decides what a tap on it means. The map exists only while it
 * is open: SetEnabled copies it into view_ and connects its events, and most methods do nothing
 * while view_ is null. The open model stored by Show tells a choice from browsing, and
 * lookedAfter_ holds the own country whose panel is open. Taps pass through HandleMapClick to
 * HandleCountryClick, which raises an event or looks after an own country. Any change of the
 * simulation's state redraws the map through UpdateView.
 */
#include "game/world/map/WorldV3MapController.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "base/Log.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "game/world/WorldV3AnalyticsController.h"
#include "game/world/map/WorldV3BubbleIndicatorViews.h"
#include "game/world/map/WorldV3CameraController.h"
#include "game/world/map/WorldV3ContinentHudView.h"
#include "game/world/map/WorldV3ContinentMapView.h"
#include "game/world/map/WorldV3MapInputController.h"
#include "game/world/map/WorldV3MapView.h"
#include "game/world/map/WorldV3Outlines.h"
#include "game/world/map/WorldV3PlayerSkinView.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rivals/WorldV3SimulationController.h"

namespace game {

// ---- opening and closing ----

void WorldV3MapController::Show(const WorldV3WorldOpenModel& openModel) {
  // Stored first, because the update and the tap handlers read it. On a map that is already open,
  // Show only redraws it with the new model.
  worldOpenModel_ = openModel;
  SetEnabled(true);
  UpdateView();
}

void WorldV3MapController::SetEnabled(bool isEnabled) {
  // This test also protects the home light: turning it twice in a row would save the turned angle
  // as the original.
  if (isEnabled == IsShown() || (isEnabled && !map)) return;
  TurnHomeLight(isEnabled);
  const auto world = WorldV3SimulationController::Instance();
  if (!isEnabled) {
    view_->Object().Destroy();
    view_ = nullptr;
    lookedAfter_ = nullptr;
    if (!world) return;
    // Undoes the subscription made on opening, so a closed map gets no more updates and reopening
    // doesn't subscribe twice.
    world->Change.Remove(this, &WorldV3MapController::UpdateView);
    return world->Save();
  }
  Object().SetActive(true);  // the scene may have disabled the object
  // The copy is new each time, so its handlers are added on each opening.
  view_ = map.Copy(Place()).Get<WorldV3MapView>();
  const auto input = view_->Object().FindBelow<WorldV3MapInputController>();
  input->Click.Add(this, &WorldV3MapController::HandleMapClick);
  input->Swipe.Add(this, [this](int direction) {
    if (lookedAfter_) LookAfterNext(direction);
  });
  view_->sights->MarkClick.Add(this, &WorldV3MapController::HandleCountryClick);
  view_->BeforeChoice.Add(this, &WorldV3MapController::TellLostCountries);
  // During a choice, a tapped bubble leads to the countries on offer instead of to its own place.
  const auto follow = [this](Vec2 point) { worldOpenModel_.IsChoice() ? view_->LookAtChoice() : LookAt(point); };
  view_->playerBubbleIndicatorView->Click.Add(this, follow);
  view_->questBubbleIndicatorView->Click.Add(this, follow);
  if (world) world->Change.Add(this, &WorldV3MapController::UpdateView);
}

void WorldV3MapController::TurnHomeLight(bool isMapOpen) {
  if (!homeLight) return;
  if (!isMapOpen) return homeLight->SetRotation(homeLightOriginal_);
  constexpr float aside = -40;
  homeLightOriginal_ = homeLight->Rotation();
  const Vec3 angles = homeLightOriginal_.ToEuler();
  // Only the angle around the vertical axis changes; the other two keep their original values.
  homeLight->SetRotation(Rotation::Euler(angles.x, aside, angles.z));
}

void WorldV3MapController::UpdateView() {
  if (!view_) return;
  // The open panel is closed first, since the update may follow the loss of that very country.
  if (lookedAfter_) ChangeLookedAfter(nullptr, 0);
  const bool isToBrowse = worldOpenModel_.openType == WorldV3WorldOpenTypes::Default;
  // An open log survives updates while browsing, but a choice or a reward closes it. The flag is
  // cleared only in that case, as the second test runs only if the first holds.
  if (!isToBrowse && std::exchange(view_->isLogOpen, false)) ActivityLogClose.Raise();
  view_->UpdateView(PlayerCurrentCountry, worldOpenModel_);
  if (!view_->footerContainer->IsActive()) return;  // hidden during a choice or a reward
  // An open log is shown again, to include entries that came in meanwhile. Otherwise it opens by
  // itself only if there is unread news.
  view_->isLogOpen ? ShowActivityLogPanel(false) : TryShowActivityLogPanel(true);
}

WorldV3CountryView* WorldV3MapController::GetCountryView(const WorldV3CountryModel* country) const {
  return view_ ? view_->GetCountryView(country) : nullptr;
}
// The view owns the countries, so these pointers are valid only until the map closes.
std::vector<WorldV3CountryView*> WorldV3MapController::AllCountries() const {
  std::vector<WorldV3CountryView*> all;
  if (!view_) return all;
  for (const auto& country : view_->AllCountries()) all.push_back(country.get());
  return all;
}
void WorldV3MapController::OnMusicPlayerDrag(bool isMusicPlayerDragged) {
  if (view_) view_->camera->SetTouchInputEnabled(!isMusicPlayerDragged);
}

void WorldV3MapController::GoBack() {
  // The first visible button wins, so the order of closeButtons decides which panel closes first.
  // With none visible, the map itself is asked to close.
  for (const Ref<Button>& button : closeButtons) {
    if (button && button->Object().IsActiveInScene()) return button->Clicked.Raise();
  }
  CloseClick.Raise();
}
void WorldV3MapController::OnFrame() {
  const auto world = WorldV3SimulationController::Instance();
  if (view_ && world) world->TryReplenishShields();
  // A new quest's mark would cover the flag of its country.
  const bool isBusy = worldOpenModel_.IsChoice() || lookedAfter_;
  if (view_ && !isBusy) view_->UpdateQuest();
}

// ---- taps ----

void WorldV3MapController::LookAt(Vec2 point, float delay) {
  view_->camera->SetLookAt(point, {.zoomLevel = WorldV3CameraZoomLevels::Mid, .delay = delay});
}

bool WorldV3MapController::TakesTaps() const {
  const WorldV3CameraController& camera = *view_->camera;
  return !camera.IsAnimating() && camera.IsMobileTouchEnabled() && !camera.Get<WorldV3TouchCamera>()->WasHalted();
}
void WorldV3MapController::HandleMapClick(Vec2 point) {
  if (!TakesTaps()) return;
  const auto& choices = view_->ChoosableCountries();
  const WorldV3CountryModel* const quest = WorldV3QuestController::QuestCountry();
  const auto canBeTaken = [&](const WorldV3CountryModel* country) {
    // A rival's country is a target only if it is on offer or has the quest. Otherwise a tap on it
    // just moves the camera there.
    if (worldOpenModel_.IsChoice()) return std::ranges::find(choices, country) != choices.end();
    return country == quest || WorldV3SimulationController::Instance()->LocalPlayer().Owns(country);
  };
  std::vector<const WorldV3Outlines::Outline*> hits;
  for (const WorldV3Outlines::Outline& outline : WorldV3Outlines::Of(WorldV3Outlines::Detail::Far).All()) {
    if (outline.country->IsActive() && outline.Contains(point) && canBeTaken(outline.country)) hits.push_back(&outline);
  }
  // The quest's country comes first, then the smallest country, which may lie within a larger one.
  const auto order = [quest](const auto* hit) {
    return std::pair(hit->country != quest, (hit->to - hit->from).Length());
  };
  // While the view doesn't accept a choice, a tap does nothing, not even move the camera.
  if (worldOpenModel_.IsChoice() && !view_->TakesChoice()) return;
  if (!hits.empty()) return HandleCountryClick(*(*std::ranges::min_element(hits, {}, order))->country);
  if (worldOpenModel_.IsChoice() && !view_->IsChoiceInSight()) return view_->LookAtChoice();
  LookAt(point);
}
void WorldV3MapController::HandleCountryClick(const WorldV3CountryModel& country) {
  // Marks on the map call this method directly, without HandleMapClick, so the test is needed
  // here, too.
  if (!TakesTaps()) return;
  if (worldOpenModel_.IsChoice()) return FillCountryClick.Raise(country, worldOpenModel_);
  // Comes before the test for ownership, so an own country with a quest opens the quest, not its
  // panel.
  if (&country == WorldV3QuestController::QuestCountry()) return QuestClick.Raise(country);
  if (WorldV3SimulationController::Instance()->LocalPlayer().Owns(&country)) LookAfter(&country);
}

// ---- the player's countries ----

void WorldV3MapController::LookAfter(const WorldV3CountryModel* country, int direction) {
  // A null country closes the panel and skips the checks of ownership.
  if (!view_ || view_->camera->IsAnimating()) return;
  if (country) {
    const auto world = WorldV3SimulationController::Instance();
    const bool isOwn = world->LocalPlayer().Owns(country);
    if (!isOwn || world->TryCreateUpgradeStateForCountry(*country)) {
      LogError("[WorldV3MapController] No upgrade state available for {}", country->name);
    }
    if (!isOwn) return;
  }
  ChangeLookedAfter(country, direction);
}
void WorldV3MapController::ChangeLookedAfter(const WorldV3CountryModel* country, int direction) {
  // The old highlight goes before the new one comes, so choosing the same country again leaves it
  // highlighted.
  if (WorldV3CountryView* const last = view_->GetCountryView(lookedAfter_)) last->SetHighlighted(false);
  if (WorldV3CountryView* const next = view_->GetCountryView(country)) next->SetHighlighted(true);
  lookedAfter_ = country;
  // Bubbles and touch are off while a panel is open, and come back with null.
  view_->SetBubblesEnabled(!country, !country);
  view_->camera->SetMobileTouchEnabled(!country);
  constexpr float panelLeaves = 0.15f;  // seconds until the old panel is gone
  if (country)
    LookAt(WorldV3Outlines::OnMap(country->position) + cameraLookAtCountryOffset, direction ? panelLeaves : 0);
  // Raised last, when lookedAfter_ and the camera already match the new country.
  OwnCountryChange.Raise(country, direction);
}

void WorldV3MapController::LookAfterNext(int direction) {
  WorldV3Countries own;  // sorted from west to east
  const auto isWestOf = [](const auto& one, const auto& other) { return one->position.x < other->position.x; };
  for (const WorldV3CountryModel* country : WorldV3SimulationController::Instance()->LocalPlayer().countries) {
    // Inserting at the upper bound keeps the list sorted after each step, and countries of equal
    // longitude keep their order.
    own.insert(std::ranges::upper_bound(own, country, isWestOf), country);
  }
  const std::ptrdiff_t here = std::ranges::find(own, lookedAfter_) - own.begin(), count = std::ssize(own);
  // Covers a country that the player no longer owns, and an empty list, for which the remainder
  // below would divide by zero.
  if (here >= count) return;
  // Wraps around: of three countries, one step on from index 2 gives 3 % 3 = 0, and one step back
  // from 0 gives -1, which becomes 2.
  const std::ptrdiff_t next = here + direction;
  LookAfter(own[static_cast<std::size_t>(next < 0 ? count - 1 : next % count)], direction);
}

// ---- activity log ----

void WorldV3MapController::ShowActivityLogPanel(bool isAutomaticPrompt) {
  const auto world = WorldV3SimulationController::Instance();
  if (!view_ || !world) return;
  WorldV3AnalyticsController::OnShowActivityLog();
  // Copies, taken before the log is marked as read, so the panel can still tell old entries from
  // new ones.
  const Entries known = world->StateModel().attackLogHistoryEntries, news = world->StateModel().attackLogPendingEntries;
  world->ReadActivityLog();
  view_->isLogOpen = true;
  view_->SetBubblesEnabled(false, false);
  ActivityLogOpen.Raise(known, news, isAutomaticPrompt);
}
void WorldV3MapController::TryShowActivityLogPanel(bool isAutomaticPrompt) {
  const auto world = WorldV3SimulationController::Instance();
  if (world && !world->StateModel().attackLogPendingEntries.empty()) ShowActivityLogPanel(isAutomaticPrompt);
}
// The next choice may offer the lost country again, so the player must know before that it was lost.
void WorldV3MapController::TellLostCountries() {
  // A single loss among the news opens the log with all of it. Other news can wait.
  const Entries& news = WorldV3SimulationController::Instance()->StateModel().attackLogPendingEntries;
  if (std::ranges::any_of(news, &WorldV3AttackLogEntryModel::IsLoss)) ShowActivityLogPanel(true);
}
void WorldV3MapController::OnShieldClicked() {
  const auto world = WorldV3SimulationController::Instance();
  if (!world) return;
  const WorldV3StateModel& state = world->StateModel();
  // Old entries are enough here, as the player asked for the log; the automatic prompt needs
  // unread ones.
  if (!state.attackLogPendingEntries.empty() || !state.attackLogHistoryEntries.empty()) ShowActivityLogPanel(false);
}
void WorldV3MapController::OnActivityPanelCloseClicked() {
  if (!view_) return;
  view_->isLogOpen = false;
  // The log may have been opened over a country's panel, and then the bubbles have to stay hidden.
  view_->SetBubblesEnabled(!lookedAfter_, !lookedAfter_);
  if (lookedAfter_) view_->camera->SetMobileTouchEnabled(false);  // the country's panel is still open
}

// ---- after a choice ----

void WorldV3MapController::HidePickIndicatorsExceptFor(const WorldV3CountryModel& country) {
  if (view_) view_->HidePickIndicatorsExceptFor(country);
}

Wait WorldV3MapController::AnimateHopSkinTo(const WorldV3CountryModel& country) {
  const WorldV3CountryView* const next = view_ ? view_->GetCountryView(&country) : nullptr;
  // With the map closed or no view for the country, the wait ends at once, so a routine that
  // awaits it carries on.
  if (!next) return Seconds(0);
  const Vec2 place = WorldV3Outlines::OnMap(country.position);
  constexpr float otherEnd = 540;  // across the date line, the ball's whole way is not visible
  // Measured from PlayerCurrentCountry, which must still be the old country here. From x = -400 to
  // 300 is 700, so the view cuts over; to 100 is 500, so the ball hops. With no current country,
  // it hops.
  const bool isFar =
      PlayerCurrentCountry && std::abs(WorldV3Outlines::OnMap(PlayerCurrentCountry->position).x - place.x) > otherEnd;
  if (isFar) {
    // The long way is replaced by a dissolve: skin and camera jump straight to the country, and
    // nothing is left to wait for.
    Graphics::Dissolve(0.3f);
    view_->playerSkinView->SetCountry(*next);
    view_->camera->SetLookAt(*next, {.duration = 0});
    return Seconds(0);
  }
  // The camera sets off 0.4 s after the call and arrives at 1.3 s. The returned wait is that of
  // the hop, not of the camera.
  view_->camera->SetLookAt(*next, {.duration = 0.9f, .delay = 0.4f});
  view_->sights->LiftPick(country);
  return view_->playerSkinView->AnimateHopSkinTo(*next);
}

// Hides the map's controls and the continent bar, then closes the clouds. The caller gets the
// object that CloseClouds returns, or null if the map is closed.
Ref<GameObject> WorldV3MapController::PlayStartLevelTransition() {
  if (!view_) return nullptr;
  Graphics::Dissolve(0.2f);
  view_->ToggleUI(false);
  view_->continentMapView->continentHudView->SetEnabled(false);
  return view_->sights->CloseClouds();
}

}  // namespace game
