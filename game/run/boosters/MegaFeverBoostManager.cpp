#include "game/run/boosters/MegaFeverBoostManager.h"

#include <utility>

#include "engine/scene/GameObject.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/boosters/BoosterFlash.h"
#include "game/run/boosters/MegaFeverBoosterButtonUI.h"
#include "game/run/flow/FSMManager.h"

namespace game {

void MegaFeverBoostManager::OnCreated() {
  FSMManager::onGamePhaseChanged.Add(this, &MegaFeverBoostManager::OnPhaseChanged);
}
// After a revive, the player gets back what was left in the gauge.
void MegaFeverBoostManager::OnPhaseChanged(GamePhase previous, GamePhase phase) {
  if (!boosterButtonUI) return;
  if (phase != GamePhase::GAME) {
    const float left = boosterButtonUI->Object().IsActive() ? boosterButtonUI->Gauge() : 0;
    Hide();
    leftAtFailure_ = phase == GamePhase::FAILURE ? left : 0;
  } else if (previous == GamePhase::FAILURE && leftAtFailure_ > 0) {
    boosterButtonUI->Object().SetActive(true);
    boosterButtonUI->SetGauge(std::exchange(leftAtFailure_, 0.0f));
  }
}

void MegaFeverBoostManager::UseBooster() {
  if (fx) fx->Play();
  Hide();  // ends an earlier booster, so that the gauge starts full
  if (boosterButtonUI) boosterButtonUI->Object().SetActive(true);
  HapticController::Play(HapticPreset::Medium);
}
void MegaFeverBoostManager::Hide() {
  if (boosterButtonUI) boosterButtonUI->Object().SetActive(false);
}

}  // namespace game
