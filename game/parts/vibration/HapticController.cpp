/*
 * Decides whether a requested vibration plays, and how. Requests end in DoHaptic(preset), which
 * asks CheckHapticToPlay about the player's setting and the interval, then plays a pattern and
 * raises Played. The interval is 0 until OnInitialized sets it from the platform and the
 * configuration.
 */
#include "game/parts/vibration/HapticController.h"

#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/platform/Vibration.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/helpers/KeepFirst.h"
#include "game/common/helpers/PlayerPrefsKeys.h"

namespace game {
ENUM_NAMES(HapticPreset, None, Light, Medium, Heavy, Selection, Success, Failure)

bool TapticManager::HapticsEnabled() { return PlayerPrefsKeys::VORTEL_HAPTICS_STATE.Get(Config<HapticConfig>().ON); }
void TapticManager::SetHapticsEnabled(bool enabled) { PlayerPrefsKeys::VORTEL_HAPTICS_STATE.Set(enabled); }

void HapticController::OnCreated() {
  if (!KeepFirst(instance_, *this)) return;
  Object().KeepBetweenScenes();
  RemoteConfigsLoader::OnInitialized.Add(this, &HapticController::OnInitialized);
}

void HapticController::OnInitialized() {
  PlayerPrefsKeys::VORTEL_HAPTICS_STATE.Invalidate();  // earlier reads have cached "off" without the configuration
  // Overwrites the player's stored choice, and must do so before the next line caches the setting.
  if (Config<HapticConfig>().FORCE_ON) TapticManager::SetHapticsEnabled(true);
  TapticManager::HapticsEnabled();  // caches the value of the configuration
  const bool isAndroid = Device::PlatformName() == "Android";
  hapticInterval_ = isAndroid ? std::max(Config<HapticsV1Config>().AndroidHapticCooldown, 0.0f) : minHapticIntervaliOS;
}

const HapticConfig& HapticController::config() const { return Config<HapticConfig>(); }
bool HapticController::HapticsEnabled() { return PlayerPrefsKeys::VORTEL_HAPTICS_STATE; }

bool HapticController::CheckHapticToPlay() {
  const double now = countsRealTime ? Clock::RealTime() : Clock::GameTime();
  // A refused request does not extend the wait: with an interval of 0.01, after a vibration at
  // 5.0, one at 5.005 is dropped and one at 5.02 plays.
  if (now < nextHapticTime_ || !HapticsEnabled()) return false;
  nextHapticTime_ = now + hapticInterval_;
  return true;
}

void HapticController::DoHaptic(HapticPreset control, HapticPreset variant) {
  DoHaptic(Config<HapticsV1Config>().IsEnabled ? variant : control);
}

void HapticController::DoHaptic(HapticPreset preset) {
  struct Pattern {
    float strength, seconds;
  };
  // Indexed by the value of HapticPreset, so keep both in the same order: Light (1) has strength
  // 0.4 for 0.01 seconds.
  static constexpr Pattern patterns[] = {{0, 0},         {0.4f, 0.01f}, {0.7f, 0.02f}, {1, 0.03f},
                                         {0.3f, 0.005f}, {0.7f, 0.06f}, {1, 0.12f}};
  const auto index = static_cast<std::size_t>(preset);
  // CheckHapticToPlay must come last, since it starts the interval; None must not use it up.
  if (index == 0 || index >= std::size(patterns) || !CheckHapticToPlay()) return;
  Vibration::Play(patterns[index].strength, patterns[index].seconds);
  Played.Raise(preset);
}

}  // namespace game
