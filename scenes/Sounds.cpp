#include "scenes/Sounds.h"

#include <vector>

#include "base/Record.h"
#include "engine/audio/Sound.h"
#include "engine/scene/GameObject.h"
#include "game/parts/sound/SagaMapSoundManager.h"

namespace scenes {
using namespace game;

namespace {
using Sounds = std::vector<SagaMapSoundEffectData>;

Sounds MakeSounds(GameObject& list, float volume, bool isInTune) {
  Sounds sounds;
  for (const auto& [name, value] : NamesOf(SagaMapSoundEffectType()).entries) {
    const auto type = static_cast<SagaMapSoundEffectType>(value);
    Sound& sound = list.AddChild(name).Add<Sound>();
    sound.SetClip(name);
    sound.SetVolume(volume);
    if (type == SagaMapSoundEffectType::Splash) sound.SetPitchSpread(0.05f);    // varies each bounce
    if (type == SagaMapSoundEffectType::Pass && isInTune) sound.TuneToScale();  // rises with a combo
    sounds.push_back({.soundEffectType = type, .soundAudioSource = sound});
  }
  return sounds;
}

}  // namespace

void AddSounds(GameObject& object) {
  SagaMapSoundManager& sounds = object.Add<SagaMapSoundManager>();
  sounds.highestPitch = 3.2f;  // higher pitches sound like chirps
  sounds.soundsList0 = sounds.soundsList2 = MakeSounds(object, 1, true);
  sounds.soundsList1 = MakeSounds(object.AddChild("Quiet"), 0.5f, true);
  sounds.soundsList3 = MakeSounds(object.AddChild("Out of tune"), 1, false);
  for (SagaMapSoundEffectData& sound : sounds.soundsList2) {
    if (sound.soundEffectType == SagaMapSoundEffectType::Splash) sound.soundIsEnabled = false;
  }
}

}  // namespace scenes
