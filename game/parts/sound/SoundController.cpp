/*
 * Keeps the player's sound setting and turns it into a master volume of 1 or 0. The component
 * lives on between scenes, plays the click of all buttons, and applies the volume once the remote
 * configuration is there.
 */
#include "game/parts/sound/SoundController.h"

#include "engine/audio/Sound.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/helpers/KeepFirst.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/sound/SagaMapSoundManager.h"

namespace game {

bool SoundController::IsSoundEnabled() { return PlayerPrefsKeys::VORTEL_SOUNDS_ON.Get(Config<SoundConfig>().IsOn); }
void SoundController::SetSoundEnabled(bool enabled) {
  PlayerPrefsKeys::VORTEL_SOUNDS_ON.Set(enabled);
  LogInfo("Sound: {}", enabled ? "on" : "off");
}
void SoundController::ApplyVolume() { Sound::SetMasterVolume(IsSoundEnabled() ? 1.0f : 0.0f); }

void SoundController::OnCreated() {
  // A further instance stops here, so that a click is not subscribed twice.
  if (!KeepFirst(instance_, *this)) return;
  Object().KeepBetweenScenes();
  Button::AnyClicked.Add(this, [](Button&) { SagaMapSoundManager::Play(SagaMapSoundEffectType::Select); });
  RemoteConfigsLoader::OnInitialized.Add(this, [] {
    PlayerPrefsKeys::VORTEL_SOUNDS_ON.Invalidate();  // an earlier read has cached the default without the configuration
    ApplyVolume();
  });
  // The configuration may have been ready before this component subscribed.
  if (RemoteConfigsLoader::IsInitialized()) ApplyVolume();
}

}  // namespace game
