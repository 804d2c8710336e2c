/*
 * Shows the sound and vibration switches from their stored states and flips them on request.
 * Vibration is kept in Preferences, sound in SoundController.
 */
#include "spare/home/SettingsView.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/parts/sound/SoundController.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
constexpr const char* vibrationKey = "VibrationOn";

// Without an entry vibration counts as on.
static bool IsVibrationStored() { return Preferences::GetInt(vibrationKey, 1) == 1; }

void SettingsView::OnStart() { vibrationActive_ = IsVibrationStored(); }

void SettingsView::Show() {
  View::Show();
  // Read anew at each showing, so the pictures also follow a change made elsewhere.
  ShowState(vibrationObjects, IsVibrationStored());
  ShowSound();
}

void SettingsView::ShowSound() {
  SoundController::ApplyVolume();
  ShowState(soundObjects, SoundController::IsSoundEnabled());
}
void SettingsView::ShowState(const SettingsData& objects, bool on) {
  if (objects.activeObject) objects.activeObject->SetActive(on);
  if (objects.unactiveObject) objects.unactiveObject->SetActive(!on);
}

void SettingsView::ChangeSoundState() {
  SoundController::SetSoundEnabled(!SoundController::IsSoundEnabled());
  ShowSound();
}
void SettingsView::ChangeVibrateState() {
  // Flips the stored value, not the field, which may be older.
  vibrationActive_ = !IsVibrationStored();
  Preferences::Set(vibrationKey, vibrationActive_ ? 1 : 0);
  ShowState(vibrationObjects, vibrationActive_);
}
void SettingsView::ShowPrivacyPolicy() { sdk::MorvikTevla::ShowGDPRSettings(); }

}  // namespace game
