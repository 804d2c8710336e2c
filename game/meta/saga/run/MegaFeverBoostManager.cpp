/*
 * Answers the use of the booster with a flash, a vibration and its button, and takes the button
 * away in any phase but GAME. The flash and the button may each be missing.
 */
#include "game/meta/saga/run/MegaFeverBoostManager.h"

#include "engine/scene/GameObject.h"
#include "game/flow/FSMManager.h"
#include "game/kits/HapticController.h"
#include "game/meta/saga/run/BoosterFlash.h"
#include "game/meta/saga/run/MegaFeverBoosterButtonUI.h"

namespace game {

void MegaFeverBoostManager::OnCreated() {
  FSMManager::onGamePhaseChanged.Add(this, &MegaFeverBoostManager::OnPhaseChanged);
}
void MegaFeverBoostManager::OnPhaseChanged(GamePhase, GamePhase phase) {
  // Only the button goes; a flash that is still playing ends by itself.
  if (phase != GamePhase::GAME) Hide();
}

void MegaFeverBoostManager::UseBooster() {
  if (fx) fx->Play();
  if (boosterButtonUI) boosterButtonUI->Object().SetActive(true);
  HapticController::Play(HapticPreset::Medium);
}
void MegaFeverBoostManager::Hide() {
  if (boosterButtonUI) boosterButtonUI->Object().SetActive(false);
}

}  // namespace game
