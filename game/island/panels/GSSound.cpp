#include "game/island/panels/GSSound.h"

#include <algorithm>
#include <stdexcept>

#include "base/Random.h"
#include "base/Text.h"
#include "engine/audio/Clip.h"
#include "engine/audio/Sound.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "game/common/helpers/GamePause.h"
#include "game/common/helpers/Table.h"
#include "game/parts/vibration/HapticController.h"

namespace game {
using HapticType = GSSoundData::HapticType;

ENUM_NAMES(GSSoundData::ClipType, BGM, SFX)
ENUM_NAMES(GSSoundData::HapticType, None, Light, Medium, Heavy)
RECORD_FIELDS(GSSoundData::HapticData, hapticType, duration, frequency)
RECORD_FIELDS(GSSoundData, key, audioClip, clip, volume, pitch, hapticData)
RECORD_FIELDS(GSSoundDatas, soundDatas)

const GSSoundDatas& GSSoundDatas::Instance() {
  static const GSSoundDatas& all = ReadTable<GSSoundDatas>("tables/island/sounds.json");
  return all;
}

const GSSoundData* GSSoundDatas::GetSoundData(const std::string& key) const {
  const auto found = std::ranges::find(soundDatas, key, &GSSoundData::key);
  return found == soundDatas.end() ? nullptr : &*found;
}

std::string GSSoundDatas::GetClip(const std::string& key) const {
  const GSSoundData* data = GetSoundData(key);
  return data ? data->audioClip : "";
}

void GSSound::OnCreated() {
  Source(0);  // creates all missing sources
  for (const GSSoundData& data : soundDatas->soundDatas) {
    if (!data.audioClip.empty()) engine::Clip::Named(data.audioClip);  // preloads the clip
  }
}

Sound& GSSound::Source(int number) {
  if (audioSources.size() < 6) audioSources.resize(6);
  for (Ref<Sound>& source : audioSources) {
    if (!source) source = Object().AddChild("Source").Add<Sound>();
  }
  return *audioSources.at(static_cast<std::size_t>(number));
}

static void Pulse(HapticType type) {
  if (type == HapticType::Light) HapticController::Play(HapticPreset::Light);
  if (type == HapticType::Medium) HapticController::Play(HapticPreset::Medium);
  if (type == HapticType::Heavy) HapticController::Play(HapticPreset::Heavy);
}

void GSSound::PlaySFX(const std::string& key, float pitch, float volume, int haptic) {
  const GSSoundData* data = soundDatas->GetSoundData(key);
  if (!data) return;
  if (volume == -1) volume = data->volume;
  if (volume != 0) {
    const int number = pitch != -1 ? 0 : data->pitch == 1 ? 2 : 1;
    Sound& source = Source(number);
    source.SetVolume(volume);
    source.SetPitch(pitch != -1 ? pitch : data->pitch);
    std::erase_if(effects_, [](const Effect& effect) { return !effect.sound.IsPlaying(); });
    effects_.push_back({number, volume * setVolumeSfx_, source.PlayOnce(data->audioClip, setVolumeSfx_)});
  }
  const GSSoundData::HapticData& own = data->hapticData;
  haptic == -1 ? PlayHaptics(std::max(own.duration, 0.0f), own.frequency, own.hapticType)
               : Pulse(static_cast<HapticType>(haptic + 1));
}

void GSSound::PlayRandomSFX(const std::string& key, int from, int to) {
  PlaySFX(Format("{}{}", key, to > from ? Random::OfDecoration().Between(from, to) : from));
}

Ref<Sound> GSSound::GetSFXAudioSource() {
  for (int i = 0; i < 3; ++i) {
    const auto isHeard = [i](const Effect& effect) { return effect.source == i && effect.sound.IsPlaying(); };
    if (!Source(i).IsPlaying() && std::ranges::none_of(effects_, isHeard)) return Source(i);
  }
  return Source(0);
}

void GSSound::SetSFX(const std::string& isOn) {
  setVolumeSfx_ = isOn == "1" ? 1 : 0;
  for (int i = 0; i < 3; ++i) Source(i).SetVolume(setVolumeSfx_);
  for (Effect& effect : effects_) effect.sound.SetVolume(setVolumeSfx_ * effect.volume);
}

// ---- music ----

int GSSound::GetTrack(const std::string& track) { return track == "1" ? 4 : track == "2" ? 5 : 3; }

float GSSound::PlayBGM(const std::string& key, bool loop, const std::string& track) {
  return PlayBGM(key, loop, GetTrack(track));
}

float GSSound::PlayBGM(const std::string& key, bool loop, int source) {
  const std::string clip = soundDatas->GetClip(key);
  if (clip.empty()) throw std::runtime_error("There is no music " + key);
  Sound& sound = Source(source);
  sound.SetVolume(MusicVolume());
  if (sound.IsPlaying() && sound.Clip() == clip) return 0;
  StopBGM(source);
  sound.SetLoop(loop);
  sound.SetClip(clip);
  sound.Play();
  return sound.Seconds();
}

float GSSound::MusicVolume() const { return isHeld_ ? 0 : setVolumeBgm_ * musicVolume; }

void GSSound::SetBGM(const std::string& isOn) {
  setVolumeBgm_ = isOn == "1" ? 1 : 0;
  for (std::size_t i = 3; i < audioSources.size(); ++i) Source(static_cast<int>(i)).SetVolume(MusicVolume());
}

void GSSound::OnFrame() {
  if (isHeld_ == GamePause::IsHeld()) return;
  isHeld_ = !isHeld_;
  for (const Ref<Sound>& source : audioSources) {
    if (source && source->IsPlaying()) source->SetVolume(MusicVolume());
  }
}

void GSSound::StopBGM(const std::string& track) { StopBGM(GetTrack(track)); }
void GSSound::StopBGM(int source) {
  Source(source).Stop();
  for (Effect& effect : effects_) {
    if (effect.source == source) effect.sound.Stop();
  }
}
void GSSound::StopAllBGM() {
  for (int source = 3; source <= 5; ++source) StopBGM(source);
}
void GSSound::StopAll() {
  for (std::size_t i = 0; i < audioSources.size(); ++i) StopBGM(static_cast<int>(i));
}

// ---- vibrations ----

// Vibrates again and again, with a pause of `frequency` seconds. The number of pulses does not depend on the frame
// rate.
static Routine Pulses(float duration, float frequency, HapticType type) {
  const float pause = std::max(frequency, 0.2f);
  constexpr float rounding = 0.001f;
  for (float at = 0; at <= duration + rounding; at += pause) {
    Pulse(type);
    for (float sincePulse = 0; sincePulse < pause; sincePulse += Clock::FrameTime()) co_await NextFrame();
  }
}

void GSSound::PlayHaptics(float duration, float frequency, HapticType type) {
  if (type == HapticType::None || duration < 0) return;
  duration > 0 ? static_cast<void>(StartRoutine(Pulses(duration, frequency, type))) : Pulse(type);
}

}  // namespace game
