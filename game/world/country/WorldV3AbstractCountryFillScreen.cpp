/*
 * Common frame of the fill screens: setup runs once and hides the object, and a tap lets the
 * subclass react before Continue is raised.
 */
#include "game/world/country/WorldV3AbstractCountryFillScreen.h"

#include <utility>

#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"

namespace game {

void WorldV3AbstractCountryFillScreen::Initialize() {
  // Sets the flag before the setup, so a repeated call adds no second handler.
  if (std::exchange(isInitialized_, true)) return;
  if (tapButton) tapButton->Clicked.Add(this, &WorldV3AbstractCountryFillScreen::OnTapped);
  InitializeInternal();
}

void WorldV3AbstractCountryFillScreen::InitializeInternal() { Object().SetActive(false); }

void WorldV3AbstractCountryFillScreen::OnTapped() {
  OnTappedInternal();
  FireContinue();
}

void WorldV3AbstractCountryFillScreen::SetBlockerEnabled(bool isEnabled) {
  if (blocker) blocker->SetActive(isEnabled);
}

void WorldV3AbstractCountryFillScreen::Hide() {
  Object().SetActive(false);
  HideInternal();
}

}  // namespace game
