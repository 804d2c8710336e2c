/*
 * Plays, stops and looks up sounds by their type. Every lookup goes through the list that the
 * configuration chooses at that moment, and playing also depends on the player's sound setting. A
 * clip outside the lists gets a sound of its own.
 */
#include "game/parts/sound/SagaMapSoundManager.h"

#include <algorithm>

#include "engine/audio/Sound.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/SoundConfigs.h"
#include "game/parts/sound/SoundController.h"

namespace game {

// Any number other than 1, 2 or 3 gives list 0.
std::vector<SagaMapSoundEffectData>& SagaMapSoundManager::AllEffects() {
  switch (Config<SoundsList>().ListNumber) {
    case 1:
      return soundsList1;
    case 2:
      return soundsList2;
    case 3:
      return soundsList3;
    default:
      return soundsList0;
  }
}

Ref<Sound> SagaMapSoundManager::FindEnabled(SagaMapSoundEffectType type) {
  for (const SagaMapSoundEffectData& effect : AllEffects()) {
    // Skips disabled entries, so a later enabled entry of the same type can still supply the
    // sound.
    if (effect.soundEffectType == type && effect.soundIsEnabled) return effect.soundAudioSource;
  }
  return nullptr;
}

void SagaMapSoundManager::PlaySoundEffect(SagaMapSoundEffectType type, float pitch) {
  if (!SoundController::IsSoundEnabled()) return;
  const Ref<Sound> sound = FindEnabled(type);
  if (!sound) return;
  sound->Stop();  // before the pitch changes, so that the last sound fades out at its own pitch
  // Only the upper end is limited; a low pitch passes unchanged.
  sound->SetPitch(std::min(pitch, highestPitch));
  sound->Play();
}

bool SagaMapSoundManager::IsSoundEffectEnabled(SagaMapSoundEffectType type) {
  return SoundController::IsSoundEnabled() && std::ranges::any_of(AllEffects(), [type](const auto& effect) {
           return effect.soundEffectType == type && effect.soundIsEnabled;
         });
}

void SagaMapSoundManager::StopSoundEffect(SagaMapSoundEffectType type) {
  if (!SoundController::IsSoundEnabled()) return;
  if (const Ref<Sound> sound = FindEnabled(type)) sound->Stop();
}

// Unlike FindEnabled, returns the sound of the first entry of this type even if it is disabled.
Ref<Sound> SagaMapSoundManager::GetAudioSouceForType(SagaMapSoundEffectType type) {
  for (const SagaMapSoundEffectData& effect : AllEffects()) {
    if (effect.soundEffectType == type) return effect.soundAudioSource;
  }
  return nullptr;
}

void SagaMapSoundManager::StopAllPlayingSounds() {
  for (const SagaMapSoundEffectData& effect : AllEffects()) {
    if (effect.soundIsEnabled && effect.soundAudioSource) effect.soundAudioSource->Stop();
  }
}

void SagaMapSoundManager::LazyPlayAudioClip(const std::string& clip, bool stopAllOtherAudioSources) {
  if (stopAllOtherAudioSources) StopAllPlayingSounds();
  // Created at the first call and reused afterwards. It is in no list, so StopAllPlayingSounds
  // does not reach it.
  if (!anyClip_) anyClip_ = Object().AddChild("Any clip").Add<Sound>();
  anyClip_->PlayOnce(clip);
}

}  // namespace game
