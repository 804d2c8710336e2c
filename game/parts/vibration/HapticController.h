#pragma once
#include "base/Event.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/parts/vibration/HapticPreset.h"

namespace game {
struct HapticConfig;

// The player's setting for vibrations. The configuration contains the default.
class TapticManager {
 public:
  static bool HapticsEnabled();
  static void SetHapticsEnabled(bool enabled);
};

// Plays all vibrations of the game, if the player has not switched them off. Leaves out vibrations that follow too
// fast.
class HapticController : public SingletonMB<HapticController> {
 public:
  inline static Event<HapticPreset> Played;  // for tests and driven runs

  // Shortest time between two vibrations, in seconds; on Android, the configuration decides.
  float minHapticIntervaliOS = 0.01f;
  bool countsRealTime = false;  // false: uses game time, so that at most one vibration plays during a pause

  const HapticConfig& config() const;
  static bool HapticsEnabled();  // false until the configuration has loaded, unless the player has changed the setting
  bool CheckHapticToPlay();      // true if a vibration may play now; then counts it as played

  void DoHaptic(HapticPreset preset);
  void DoHaptic(HapticPreset control, HapticPreset variant);  // plays `variant` if the configuration prefers variants
  // Does nothing if there is no controller.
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
