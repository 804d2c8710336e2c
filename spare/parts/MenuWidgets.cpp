/*
 * Implements small menu components that act on a call or on an event in the life of their object,
 * such as its creation or enabling. Two of them act only after a delay.
 */
#include "spare/parts/MenuWidgets.h"

#include "engine/platform/Device.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Rect.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"

namespace game {

void ToggleSceneObject::ToggleTarget(GameObject& target) {
  target.SetActive(!target.IsActive());
  if (playClickSound) SagaMapSoundManager::Play(SagaMapSoundEffectType::Select);
}

void DelayedActionOnEnable::OnEnabled() {
  CallAfter(this, ForegroundSeconds(delay), [this] {
    // Read when the delay ends, so `action` may still be assigned after the object was enabled.
    if (action) action();
  });
}

void HapticOnEnable::OnEnabled() {
  // The type is also read after the delay. Values other than 0, 1 and 2 play nothing.
  CallAfter(this, ForegroundSeconds(delay), [this] {
    if (hapticType == 0) HapticController::Play(HapticPreset::Light);
    if (hapticType == 1) HapticController::Play(HapticPreset::Light, HapticPreset::Medium);
    if (hapticType == 2) HapticController::Play(HapticPreset::Heavy);
  });
}

void OpenMoreGamesLink::ShowURL() { Device::OpenUrl(urlToShow); }

void MoreGamesButton::OnCreated() { Object().SetActive(false); }

void CrossPromoPositionManager::OnStart() {
  if (crossPromoRect) crossPromoRect->SetPosition({crossPromoRect->Position().x, 260});
}

}  // namespace game
