/*
 * Forwards phase changes from FSMManager to the events of this component, but only between
 * OnEnabled and OnDisabled, which add and remove the same listener.
 */
#include "spare/run/OnGamePhaseChangeCallback.h"

#include "game/run/flow/FSMManager.h"

namespace game {

void OnGamePhaseChangeCallback::OnEnabled() {
  FSMManager::onGamePhaseChanged.Add(this, &OnGamePhaseChangeCallback::OnGamePhaseChanged);
}
void OnGamePhaseChangeCallback::OnDisabled() {
  FSMManager::onGamePhaseChanged.Remove(this, &OnGamePhaseChangeCallback::OnGamePhaseChanged);
}

void OnGamePhaseChangeCallback::OnGamePhaseChanged(GamePhase previous, GamePhase phase) {
  // A repeated report of the current phase raises nothing.
  if (previous == phase) return;
  if (phase == GamePhase::GAME) ToGame.Raise();
  if (phase == GamePhase::SUCCESS) ToSuccess.Raise();
  if (phase == GamePhase::FAILURE) ToFailure.Raise();
  if (phase == GamePhase::END) ToEnd.Raise();
}

}  // namespace game
