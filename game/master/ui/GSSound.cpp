/*
 * Looks up sounds by key in a table and plays them on a fixed set of sources, effects on the first
 * three and music on the next three. An effect can bring a vibration, as one pulse or as a routine
 * that repeats it. Each music track remembers its clip and volume, so that OnFrame can mute it
 * during a hold and restore it afterwards.
 */
#include "game/master/ui/GSSound.h"

#include <algorithm>
#include <stdexcept>

#include "base/Random.h"
#include "base/Text.h"
#include "engine/audio/Sound.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "game/kits/GamePause.h"
#include "game/kits/HapticController.h"
#include "game/kits/Table.h"

namespace game {
using HapticType = GSSoundData::HapticType;

ENUM_NAMES(GSSoundData::HapticType, None, Light, Medium, Heavy)
RECORD_FIELDS(GSSoundData::HapticData, hapticType, duration, frequency)
RECORD_FIELDS(GSSoundData, key, audioClip, volume, pitch, hapticData)
RECORD_FIELDS(GSSoundDatas, soundDatas)

const GSSoundDatas& GSSoundDatas::Instance() {
  static const GSSoundDatas& all = ReadTable<GSSoundDatas>("tables/mastersounds.json");
  return all;
}

const GSSoundData* GSSoundDatas::GetSoundData(const std::string& key) const {
  const auto found = std::ranges::find(soundDatas, key, &GSSoundData::key);
  return found == soundDatas.end() ? nullptr : &*found;
}

void GSSound::OnCreated() {
  while (audioSources.size() < 6) audioSources.push_back(Object().AddChild("Source").Add<Sound>());
  audioSources[0]->TuneToScale();  // passed disks
  for (const GSSoundData& data : GSSoundDatas::Instance().soundDatas) {
    if (!data.audioClip.starts_with("music")) audioSources[0]->SetClip(data.audioClip);  // loads it early
  }
}

static void Pulse(HapticType type) {
  if (type == HapticType::Light) HapticController::Play(HapticPreset::Light);
  if (type == HapticType::Medium) HapticController::Play(HapticPreset::Medium);
  if (type == HapticType::Heavy) HapticController::Play(HapticPreset::Heavy);
}

void GSSound::PlaySFX(const std::string& key, float pitch) {
  const GSSoundData* data = GSSoundDatas::Instance().GetSoundData(key);
  if (!data) return;
  // An entry with volume 0 plays nothing but still vibrates.
  if (data->volume != 0) {
    // A pitch from the caller takes source 0. With -1 the table decides: pitch 1 goes to source 2,
    // 1.2 to source 1.
    const std::size_t source = pitch != -1 ? 0 : data->pitch == 1 ? 2 : 1;
    audioSources[source]->SetPitch(pitch != -1 ? pitch : data->pitch);
    audioSources[source]->PlayOnce(data->audioClip, data->volume);
  }
  PlayHaptics(data->hapticData.duration, data->hapticData.frequency, data->hapticData.hapticType);
}

void GSSound::PlayRandomSFX(const std::string& key, int from, int to) {
  // When to is not above from, from is used: HIT with 2 and 2 plays HIT2.
  PlaySFX(Format("{}{}", key, to > from ? Random::OfDecoration().Between(from, to) : from));
}

// ---- music ----

static constexpr std::array tracks = {"0", "1", "2"};
// Any name other than "1" or "2" means the first track.
static std::size_t TrackIndex(const std::string& track) { return track == "1" ? 1 : track == "2" ? 2 : 0; }
Ref<Sound> GSSound::GetTrack(const std::string& track) const { return audioSources[3 + TrackIndex(track)]; }

void GSSound::PlayBGM(const std::string& key, const std::string& track) {
  const GSSoundData* data = GSSoundDatas::Instance().GetSoundData(key);
  // Unlike an effect, music without an entry is an error.
  if (!data) throw std::runtime_error("There is no music " + key);
  const Ref<Sound> source = GetTrack(track);
  Music& playing = music_[TrackIndex(track)];
  // The same clip goes on without starting again, even when asked for by another key.
  if (source->IsPlaying() && playing.clip == data->audioClip) return;
  // Kept even during a hold, as OnFrame takes the volume from here when the hold ends.
  playing = {data->audioClip, data->volume};
  source->Stop();
  source->SetVolume(isHeld_ ? 0 : playing.volume);
  source->SetLoop(true);
  source->SetClip(data->audioClip);
  source->Play();
}

void GSSound::OnFrame() {
  if (isHeld_ == GamePause::IsHeld()) return;
  isHeld_ = !isHeld_;
  // Only the volume drops; the tracks are not stopped, so nothing has to be started again.
  for (const char* track : tracks) GetTrack(track)->SetVolume(isHeld_ ? 0 : music_[TrackIndex(track)].volume);
}

void GSSound::StopBGM(const std::string& track) { GetTrack(track)->Stop(); }
void GSSound::StopAllBGM() {
  for (const char* track : tracks) StopBGM(track);
}
void GSSound::StopAll() {
  for (const Ref<Sound>& source : audioSources) source->Stop();
}

// ---- vibrations ----

static Routine Pulses(float duration, float frequency, HapticType type) {
  // The lower bound also keeps the loop finite: with a pause of 0 the inner loop would never wait
  // for a frame and elapsed would stay 0. Duration 0.5 and frequency 0.1 give a pause of 0.2 and
  // pulses at about 0, 0.2 and 0.4 seconds.
  const float pause = std::max(frequency, 0.2f);
  for (float elapsed = 0; elapsed <= duration;) {
    Pulse(type);
    for (float sincePulse = 0; sincePulse < pause;) {
      co_await NextFrame();
      sincePulse += Clock::FrameTime();
      elapsed += Clock::FrameTime();
    }
  }
}

void GSSound::PlayHaptics(float duration, float frequency, HapticType type) {
  if (type == HapticType::None) return;
  duration > 0 ? static_cast<void>(StartRoutine(Pulses(duration, frequency, type))) : Pulse(type);
}

}  // namespace game
