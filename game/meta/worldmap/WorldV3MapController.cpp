#include "game/meta/worldmap/WorldV3MapController.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "game/meta/worldmap/WorldV3CameraController.h"
#include "game/meta/worldmap/WorldV3MapInputController.h"
#include "game/meta/worldmap/WorldV3MapView.h"
#include "game/meta/worldmap/WorldV3Outlines.h"
#include "game/meta/worldmap/WorldV3QuestController.h"
#include "game/meta/worldmap/WorldV3SimulationController.h"

namespace game {

// ---- open and closed ----

void WorldV3MapController::Show(const WorldV3WorldOpenModel& openModel) {
  worldOpenModel = openModel;
  SetEnabled(true);
  UpdateView();
}

void WorldV3MapController::SetEnabled(bool isEnabled) {
  if (isEnabled == IsShown() || (isEnabled && !map)) return;
  const auto world = WorldV3SimulationController::Instance();
  if (!isEnabled) {
    view->Object().Destroy();
    view = nullptr;
    lookedAfter = nullptr;
    if (!world) return;
    world->Change.Remove(this, &WorldV3MapController::UpdateView);
    return world->Save();
  }
  view = map.Copy(Place()).Get<WorldV3MapView>();
  const auto input = view->Object().FindBelow<WorldV3MapInputController>();
  input->Click.Add(this, &WorldV3MapController::HandleMapClick);
  input->Swipe.Add(this, [this](int direction) {
    if (lookedAfter) LookAfterNext(direction);
  });
  view->sights->MarkClick.Add(this, &WorldV3MapController::HandleCountryClick);
  view->sights->BubbleClick.Add(this, &WorldV3MapController::LookAt);
  if (world) world->Change.Add(this, &WorldV3MapController::UpdateView);
}

void WorldV3MapController::UpdateView() {
  if (lookedAfter) LookAfter(nullptr);
  if (view) view->UpdateView(PlayerCurrentCountry, worldOpenModel);
}

void WorldV3MapController::GoBack() {
  for (const Ref<Button>& button : closeButtons) {
    if (button && button->Object().IsActiveInScene()) return button->Clicked.Raise();
  }
  CloseClick.Raise();
}
void WorldV3MapController::OnFrame() {
  const auto world = WorldV3SimulationController::Instance();
  if (view && world) world->TryReplenishShields();
}

// ---- taps ----

static const WorldV3CountryModel* QuestCountry() {
  const auto quests = WorldV3QuestController::Instance();
  return quests ? quests->PlayableCountry() : nullptr;
}
void WorldV3MapController::LookAt(Vec2 point) { view->camera->SetLookAt(point, {WorldV3CameraZoomLevels::Mid}); }

void WorldV3MapController::HandleMapClick(Vec2 point) {
  if (view->camera->IsAnimating() || !view->camera->IsMobileTouchEnabled()) return;
  const WorldV3CountryModel* hit = nullptr;
  for (const WorldV3Outlines::Outline& outline : WorldV3Outlines::Of(WorldV3Outlines::Detail::Far).All()) {
    if (outline.country->IsActive() && outline.Contains(point)) hit = outline.country;
  }
  const auto& choices = view->ChoosableCountries();
  const bool isChoice = std::ranges::find(choices, hit) != choices.end();
  const bool isOwn = hit && WorldV3SimulationController::Instance()->LocalPlayer().Owns(hit);
  if (hit && (worldOpenModel.IsChoice() ? isChoice : isOwn || hit == QuestCountry())) return HandleCountryClick(*hit);
  LookAt(point);
}
void WorldV3MapController::HandleCountryClick(const WorldV3CountryModel& country) {
  if (view->camera->IsAnimating() || !view->camera->IsMobileTouchEnabled()) return;
  if (worldOpenModel.IsChoice()) return FillCountryClick.Raise(country, worldOpenModel);
  if (&country == QuestCountry()) return QuestClick.Raise(country);
  LookAfter(&country);
}

// ---- the player's countries ----

void WorldV3MapController::LookAfter(const WorldV3CountryModel* country, int direction) {
  if (!view || view->camera->IsAnimating()) return;
  lookedAfter = country;
  view->sights->Highlight(country);
  view->sights->ShowBubbles(!country);
  view->camera->SetMobileTouchEnabled(!country);
  constexpr Vec2 below{0, -26};  // the panel covers the lower part of the map
  if (country) LookAt(WorldV3Outlines::OnMap(country->position) + below);
  OwnCountryChange.Raise(country, direction);
}

void WorldV3MapController::LookAfterNext(int direction) {
  const auto& owned = WorldV3SimulationController::Instance()->LocalPlayer().countries;
  WorldV3Countries own(owned.begin(), owned.end());
  std::ranges::sort(own, {}, [](const WorldV3CountryModel* country) { return country->position.x; });
  const std::ptrdiff_t here = std::ranges::find(own, lookedAfter) - own.begin(), count = std::ssize(own);
  if (here < count) LookAfter(own[static_cast<std::size_t>((here + direction + count) % count)], direction);
}

// ---- after a choice ----

void WorldV3MapController::HidePickIndicatorsExceptFor(const WorldV3CountryModel& country) {
  if (view) view->HidePickIndicatorsExceptFor(country);
}

void WorldV3MapController::AnimateHopSkinTo(const WorldV3CountryModel& country) {
  if (!view) return;
  view->camera->SetLookAt(WorldV3Outlines::OnMap(country.position), {.duration = 0.9f, .delay = 0.4f});
  view->sights->HopTo(country);
}

Ref<GameObject> WorldV3MapController::PlayStartLevelTransition() {
  if (!view) return nullptr;
  view->camera->SetMobileTouchEnabled(false);
  view->sights->ShowControls(false);
  return view->sights->CloseClouds();
}

}  // namespace game
