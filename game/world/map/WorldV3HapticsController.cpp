/*
 * Plays the map's haptic pulses, the repeated ones on a tween of the owner.
 */
#include "game/world/map/WorldV3HapticsController.h"

#include "engine/tween/Tween.h"
#include "game/parts/vibration/HapticController.h"

namespace game {

void WorldV3HapticsController::PlayFillHaptics(Ref<Component> owner, float seconds, float delay) {
  // A share of the fill, not seconds, so at most 20 ticks play, however long it lasts.
  constexpr double step = 0.05;
  const auto tick = [last = 0.0](double now) mutable {
    if (now - last < step) return;
    last = now;
    HapticController::Play(HapticPreset::Light, HapticPreset::Selection);
  };
  Change(0, 1, seconds, tick).Delay(delay).Play(owner);
}

void WorldV3HapticsController::PlayHighlight() {
  HapticController::Play(HapticPreset::Medium, HapticPreset::Selection);
}

}  // namespace game
