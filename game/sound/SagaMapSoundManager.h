#pragma once
#include <vector>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/sound/SagaMapSoundEffectType.h"

namespace game {

struct SagaMapSoundEffectData {
  bool soundIsEnabled = true;
  SagaMapSoundEffectType soundEffectType = SagaMapSoundEffectType::Select;
  Ref<Sound> soundAudioSource;
};

// Plays the cues of the whole game, from one of four lists that the configuration chooses.
class SagaMapSoundManager : public SingletonMB<SagaMapSoundManager> {
 public:
  std::vector<SagaMapSoundEffectData> soundsList0, soundsList1, soundsList2, soundsList3;

  float highestPitch = 100;  // higher ones are played with this one

  // For callers who do not mind whether there is a manager.
  static void Play(SagaMapSoundEffectType type, float pitch = 1) {
    if (const Ref<SagaMapSoundManager> sounds = Instance()) sounds->PlaySoundEffect(type, pitch);
  }
  void PlaySoundEffect(SagaMapSoundEffectType type, float pitch);
  bool IsSoundEffectEnabled(SagaMapSoundEffectType type);  // also one without a sound, which a skin may bring
  void StopAllPlayingSounds();

  // ---- for callers outside this game ----
  void LazyPlayAudioClip(const std::string& clip, bool stopAllOtherAudioSources);  // one that no list has
  void StopSoundEffect(SagaMapSoundEffectType type);
  Ref<Sound> GetAudioSouceForType(SagaMapSoundEffectType type);

 private:
  std::vector<SagaMapSoundEffectData>& AllEffects();
  Ref<Sound> FindEnabled(SagaMapSoundEffectType type);

  Ref<Sound> anyClip_;
};

}  // namespace game
