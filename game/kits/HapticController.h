#pragma once
#include "base/Event.h"
#include "game/kits/HapticPreset.h"
#include "game/kits/SingletonMB.h"

namespace game {
struct HapticConfig;

// The player's setting for haptics. The configuration decides until the player changes it.
class TapticManager {
 public:
  static bool HapticsEnabled();
  static void SetHapticsEnabled(bool enabled);
};

// Plays all haptics of the game: only if the player wants them, and not faster than the device can separate them.
class HapticController : public SingletonMB<HapticController> {
 public:
  inline static Event<HapticPreset> Played;  // for tests and driven runs

  float minHapticIntervaliOS = 0.01f;  // minimum seconds between two; for Android, the configuration sets them
  bool countsRealTime = false;         // false: counts game time, so that a pause has one haptic at most

  const HapticConfig& config() const;
  static bool HapticsEnabled();  // false until the configuration has loaded, unless the player has changed the setting
  bool CheckHapticToPlay();      // true if one may play now; it then counts as played

  void DoHaptic(HapticPreset preset);
  void DoHaptic(HapticPreset control, HapticPreset variant);  // plays the variant if the configuration prefers variants
  // Works without a controller, too: then it does nothing.
  static void Play(HapticPreset preset) { Play(preset, preset); }
  static void Play(HapticPreset control, HapticPreset variant) {
    if (const Ref<HapticController> haptics = Instance()) haptics->DoHaptic(control, variant);
  }

  // ---- for callers outside this game ----
  void DoHapticLight() { DoHaptic(HapticPreset::Light); }
  void DoHapticMedium() { DoHaptic(HapticPreset::Medium); }
  void DoHapticHeavy() { DoHaptic(HapticPreset::Heavy); }
  void DoHapticSelection() { DoHaptic(HapticPreset::Selection); }
  void DoHapticSuccess() { DoHaptic(HapticPreset::Success); }
  void DoHapticFailure() { DoHaptic(HapticPreset::Failure); }

 protected:
  void OnCreated() override;

 private:
  void OnInitialized();

  float hapticInterval_ = 0;
  double nextHapticTime_ = 0;
};

}  // namespace game
