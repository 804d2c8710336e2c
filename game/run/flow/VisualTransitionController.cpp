#include "game/run/flow/VisualTransitionController.h"

namespace game {

void VisualTransitionController::OnEnabled() {
  FadeOut.Add(this, &VisualTransitionController::FadeOutFunc);
  FadeIn.Add(this, &VisualTransitionController::FadeInFunc);
}
void VisualTransitionController::OnDisabled() {
  FadeOut.Remove(this, &VisualTransitionController::FadeOutFunc);
  FadeIn.Remove(this, &VisualTransitionController::FadeInFunc);
}

}  // namespace game
