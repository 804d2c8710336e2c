#include "game/meta/worldmap/WorldV3MapController.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/meta/worldmap/WorldV3CameraController.h"
#include "game/meta/worldmap/WorldV3MapInputController.h"
#include "game/meta/worldmap/WorldV3MapView.h"
#include "game/meta/worldmap/WorldV3Outlines.h"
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
    if (!world) return;
    world->Change.Remove(this, &WorldV3MapController::UpdateView);
    return world->Save();
  }
  view = map.Copy(Place()).Get<WorldV3MapView>();
  view->Object().FindBelow<WorldV3MapInputController>()->Click.Add(this, &WorldV3MapController::HandleMapClick);
  view->sights->MarkClick.Add(this, &WorldV3MapController::HandleCountryClick);
  if (world) world->Change.Add(this, &WorldV3MapController::UpdateView);
}

void WorldV3MapController::UpdateView() {
  if (view) view->UpdateView(PlayerCurrentCountry, worldOpenModel);
}

// ---- taps ----

void WorldV3MapController::HandleMapClick(Vec2 point) {
  if (view->camera->IsAnimating() || !view->camera->IsMobileTouchEnabled()) return;
  const WorldV3CountryModel* hit = nullptr;
  for (const WorldV3Outlines::Outline& outline : WorldV3Outlines::Of(WorldV3Outlines::Detail::Far).All()) {
    if (outline.country->IsActive() && outline.Contains(point)) hit = outline.country;
  }
  const auto& choices = view->ChoosableCountries();
  const bool isChoice = std::ranges::find(choices, hit) != choices.end();
  const bool isOwn = hit && WorldV3SimulationController::Instance()->LocalPlayer().Owns(hit);
  if (hit && (worldOpenModel.IsChoice() ? isChoice : isOwn)) return HandleCountryClick(*hit);
  view->camera->SetLookAt(point, {WorldV3CameraZoomLevels::Mid});
}

void WorldV3MapController::HandleCountryClick(const WorldV3CountryModel& country) {
  if (view->camera->IsAnimating() || !view->camera->IsMobileTouchEnabled()) return;
  if (worldOpenModel.IsChoice()) return FillCountryClick.Raise(country, worldOpenModel);
  view->camera->SetLookAt(WorldV3Outlines::OnMap(country.position), {WorldV3CameraZoomLevels::Mid});
  OwnCountryClick.Raise(country);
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
