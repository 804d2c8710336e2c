#pragma once
#include "base/Event.h"
#include "game/kits/HapticPreset.h"
#include "game/kits/SingletonMB.h"

namespace game {
struct HapticConfig;

// The player's switch for haptics. Until he uses it, the configuration decides.
class TapticManager {
 public:
  static bool HapticsEnabled();
  static void SetHapticsEnabled(bool enabled);
};

// Plays every haptic of the game: when the player wants them, and not faster than the device can tell them apart.
class HapticController : public SingletonMB<HapticController> {
 public:
  inline static Event<HapticPreset> Played;  // for tests and driven runs

  float minHapticIntervaliOS = 0.01f;  // seconds from one to the next; Android has its own in the configuration
  bool countsRealTime = false;         // else these are seconds of the game: in a pause there is one haptic at most

  const HapticConfig& config() const;
  static bool HapticsEnabled();  // off until the configuration is there, unless the player has used his switch
  bool CheckHapticToPlay();      // whether one may play now; it then counts as played

  void DoHaptic(HapticPreset preset);
  void DoHaptic(HapticPreset control, HapticPreset variant);  // the variant when the configuration prefers those
  // For callers who do not mind whether there is a controller.
  static void Play(HapticPreset preset) { Play(preset, preset); }
  static void Play(HapticPreset control, HapticPreset variant) {
    if (const Ref<HapticController> haptics = Instance()) haptics->DoHaptic(control, variant);
  }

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
