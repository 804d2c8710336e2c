#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/parts/sound/SagaMapSoundEffectType.h"

namespace game {

struct SagaMapSoundEffectData {
  bool soundIsEnabled = true;
  SagaMapSoundEffectType soundEffectType = SagaMapSoundEffectType::Select;
  Ref<Sound> soundAudioSource;
};

// Plays the sounds of the game's events. The configuration chooses one of the four lists.
class SagaMapSoundManager : public SingletonMB<SagaMapSoundManager> {
 public:
  std::vector<SagaMapSoundEffectData> soundsList0, soundsList1, soundsList2, soundsList3;

  float highestPitch = 100;  // limits the pitch of each sound

  // Plays the sound if there is a manager.
  static void Play(SagaMapSoundEffectType type, float pitch = 1) {
    if (const Ref<SagaMapSoundManager> sounds = Instance()) sounds->PlaySoundEffect(type, pitch);
  }
  void PlaySoundEffect(SagaMapSoundEffectType type, float pitch);
  // Also true if the list has an entry without a sound: the ball's skin may have its own sound for this type.
  bool IsSoundEffectEnabled(SagaMapSoundEffectType type);
  void StopAllPlayingSounds();

  // ---- for callers outside this game ----
  // Plays a sound that is in none of the lists.
  void LazyPlayAudioClip(const std::string& clip, bool stopAllOtherAudioSources);
  void StopSoundEffect(SagaMapSoundEffectType type);
  Ref<Sound> GetAudioSouceForType(SagaMapSoundEffectType type);

 private:
  std::vector<SagaMapSoundEffectData>& AllEffects();
  Ref<Sound> FindEnabled(SagaMapSoundEffectType type);

  Ref<Sound> anyClip_;
};

}  // namespace game
