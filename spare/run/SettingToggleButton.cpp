/*
 * Connects a button to a setting that subclasses supply through IsOffered, IsOn and Set. OnCreated
 * hides the object if its setting is not offered, subscribes to the button and shows the first
 * icon; each click inverts the setting, plays the sound and updates the icon.
 */
#include "spare/run/SettingToggleButton.h"

#include "engine/audio/Sound.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Picture.h"
#include "game/common/config/SoundConfigs.h"
#include "game/parts/sound/SoundController.h"
#include "game/parts/vibration/HapticController.h"

namespace game {

void SettingToggleButton::OnCreated() {
  Object().SetActive(IsOffered());
  if (!audioSource) audioSource = Get<Sound>();
  if (const Ref<Button> button = Get<Button>()) button->Clicked.Add(this, &SettingToggleButton::OnClick);
  ShowIcon();
}

void SettingToggleButton::OnClick() {
  // The setting changes first, so that the click sound and the icon already follow the new state.
  Set(!IsOn());
  if (audioSource) audioSource->Play();
  ShowIcon();
}

void SettingToggleButton::ShowIcon() {
  if (iconImage) iconImage->SetSprite(IsOn() ? activeSprite : inactiveSprite);
}

bool ToggleSoundButton::IsOffered() const { return Config<SoundConfig>().IsEnabled; }
bool ToggleSoundButton::IsOn() const { return SoundController::IsSoundEnabled(); }
void ToggleSoundButton::Set(bool on) {
  SoundController::SetSoundEnabled(on);
  SoundController::ApplyVolume();
}

bool ToggleHapticsButton::IsOffered() const { return Config<HapticConfig>().IsEnabled; }
bool ToggleHapticsButton::IsOn() const { return TapticManager::HapticsEnabled(); }
void ToggleHapticsButton::Set(bool on) { TapticManager::SetHapticsEnabled(on); }

}  // namespace game
