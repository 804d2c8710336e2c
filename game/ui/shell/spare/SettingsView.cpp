#include "game/ui/shell/spare/SettingsView.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/sound/SoundController.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
constexpr const char* vibrationKey = "VibrationOn";

static bool IsVibrationStored() { return Preferences::GetInt(vibrationKey, 1) == 1; }

void SettingsView::OnStart() { vibrationActive = IsVibrationStored(); }

void SettingsView::Show() {
  View::Show();
  ShowState(m_VibrationObjects, IsVibrationStored());
  ShowSound();
}

void SettingsView::ShowSound() {
  SoundController::ApplyVolume();
  ShowState(m_SoundObjects, SoundController::IsSoundEnabled());
}
void SettingsView::ShowState(const SettingsData& objects, bool on) {
  if (objects.m_ActiveObject) objects.m_ActiveObject->SetActive(on);
  if (objects.m_UnactiveObject) objects.m_UnactiveObject->SetActive(!on);
}

void SettingsView::ChangeSoundState() {
  SoundController::SetSoundEnabled(!SoundController::IsSoundEnabled());
  ShowSound();
}
void SettingsView::ChangeVibrateState() {
  vibrationActive = !IsVibrationStored();
  Preferences::Set(vibrationKey, vibrationActive ? 1 : 0);
  ShowState(m_VibrationObjects, vibrationActive);
}
void SettingsView::ShowPrivacyPolicy() { sdk::MorvikTevla::ShowGDPRSettings(); }

}  // namespace game
