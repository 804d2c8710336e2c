#include "engine/audio/Mixer.h"

#include <algorithm>
#include <atomic>
#include <cmath>

#include "engine/audio/Clip.h"
#include "engine/platform/SoundDevice.h"

namespace engine {

// The main thread takes a free voice, sets it up and starts it. After that only the device's thread frees it.
struct Voice {
  enum class State { Free, Playing, Stopping };
  std::atomic<State> state = State::Free;
  std::atomic<float> pitch, volume;
  std::atomic<bool> loop;
  unsigned number = 0;  // identifies its present sound; only for the main thread
  unsigned start = 0;   // value of `mixed` at the beginning; only for the main thread

  Clip* clip = nullptr;
  std::size_t read = 0;               // frames of the clip read so far
  std::array<SoundFrame, 256> block;  // the frames that were read last
  int inBlock = 0, blockSize = 0;
  std::array<float, 2> from, to;  // the two frames around the present position
  double between = 0;
  float loudness = 0;
  bool begun = false;

  void Begin(Clip& what, const Mixer::Options& options);
  void Stop();
  bool Mix(float* samples, int count, float master);
  bool Next();
};

namespace {
std::array<Voice, 64> voices;
std::atomic<float> masterVolume = 1;
std::atomic<unsigned> mixed = 0;  // frames mixed since the start
}  // namespace

void Voice::Begin(Clip& what, const Mixer::Options& options) {
  ++number;
  start = mixed;
  pitch = options.pitch;
  volume = options.volume;
  loop = options.loop;
  clip = &what;
  read = 0;
  inBlock = blockSize = 0;
  begun = false;
  state = State::Playing;
}

void Voice::Stop() {
  auto playing = State::Playing;
  state.compare_exchange_strong(playing, State::Stopping);
}

bool Voice::Next() {
  if (inBlock == blockSize) {
    const auto fill = [this] { return clip->Read(block.data(), static_cast<int>(block.size()), read, this); };
    inBlock = 0;
    blockSize = fill();
    if (blockSize == 0 && loop && read > 0) {
      read = 0;
      blockSize = fill();
    }
    if (blockSize <= 0) return false;
  }
  const SoundFrame& frame = block[static_cast<std::size_t>(inBlock++)];
  from = to;
  to = {static_cast<float>(frame[0]) / 32768, static_cast<float>(frame[1]) / 32768};
  return true;
}

// Returns false when the sound has ended.
bool Voice::Mix(float* samples, int count, float master) {
  const bool stops = state == State::Stopping;
  if (stops && !begun) return false;
  if (clip->IsLoading()) return true;
  const float target = stops ? 0 : volume * master;
  if (!begun) {
    begun = true;
    loudness = loop ? 0 : target;
    between = 0;
    to = {};
    if (!Next() || !Next()) return false;
  }
  const double step = std::max(pitch.load(), 0.0f) * static_cast<float>(clip->Rate()) / SoundDevice::Rate;
  const float fade = loop ? 0.4f : stops ? 0.08f : 0.01f;  // seconds; a sudden change would click
  const float change = 1 / (fade * SoundDevice::Rate);
  for (int i = 0; i < count; ++i) {
    loudness += std::clamp(target - loudness, -change, change);
    const auto t = static_cast<float>(between);
    samples[2 * i] += (from[0] + (to[0] - from[0]) * t) * loudness;
    samples[2 * i + 1] += (from[1] + (to[1] - from[1]) * t) * loudness;
    for (between += step; between >= 1; --between) {
      if (!Next()) return false;
    }
  }
  return !stops || loudness > 0;
}

// Returns a voice that has begun to play this clip a moment ago, so that the clip is not played twice at once. Stops
// the oldest of many copies.
static Voice* FindCopy(const Clip& clip) {
  constexpr int mostCopies = 4;
  constexpr auto now = static_cast<unsigned>(0.03f * SoundDevice::Rate);
  int copies = 0;
  Voice* oldest = nullptr;
  for (Voice& voice : voices) {
    if (voice.state != Voice::State::Playing || voice.clip != &clip) continue;
    if (mixed - voice.start < now) return &voice;
    if (!oldest || mixed - voice.start > mixed - oldest->start) oldest = &voice;
    ++copies;
  }
  if (copies == mostCopies) oldest->Stop();
  return nullptr;
}

PlayingSound Mixer::Play(const std::string& name, const Options& options) {
  SoundDevice::SetFill(Fill);
  PlayingSound sound;
  Clip& clip = Clip::Named(name);
  if (Voice* copy = FindCopy(clip)) {
    copy->volume = std::max(copy->volume.load(), options.volume);
    sound.voice_ = copy;
  } else {
    const auto free =
        std::ranges::find(voices, Voice::State::Free, [](const Voice& voice) { return voice.state.load(); });
    if (free == voices.end()) return sound;  // another sound would not be heard
    free->Begin(clip, options);
    sound.voice_ = &*free;
  }
  sound.number_ = sound.voice_->number;
  return sound;
}

void Mixer::SetVolume(float volume) { masterVolume = std::max(volume, 0.0f); }

static void MixAll(float* samples, int count, bool music, float volume) {
  for (Voice& voice : voices) {
    if (voice.state == Voice::State::Free || voice.loop != music) continue;
    if (!voice.Mix(samples, count, volume)) voice.state = Voice::State::Free;
  }
}

// Returns the volume of music: low while other sounds are loud, and slowly back to normal afterwards.
static float RoomForMusic(const float* samples, int count) {
  constexpr float quiet = 0.25f, least = 0.4f, fall = 0.4f;  // `fall`: per second
  static float loudest = 0;
  loudest -= fall * static_cast<float>(count) / SoundDevice::Rate;
  for (int i = 0; i < 2 * count; ++i) loudest = std::max(loudest, std::abs(samples[i]));
  return std::clamp(1 - 2 * (loudest - quiet), least, 1.0f);
}

// Lowers the volume for a moment when many sounds together would distort.
static void Limit(float* samples, int count) {
  constexpr float highest = 0.89f, rise = 1.00004f;
  static float gain = 1;
  for (int i = 0; i < 2 * count; i += 2) {
    const float peak = std::max(std::abs(samples[i]), std::abs(samples[i + 1]));
    gain = std::min(gain * rise, 1.0f);
    if (peak * gain > highest) gain = highest / peak;
    samples[i] *= gain;
    samples[i + 1] *= gain;
  }
}

void Mixer::Fill(float* samples, int count) {
  MixAll(samples, count, false, masterVolume);
  MixAll(samples, count, true, masterVolume * RoomForMusic(samples, count));
  Limit(samples, count);
  mixed += static_cast<unsigned>(count);
}

Voice* PlayingSound::Own() const {
  return voice_ && voice_->number == number_ && voice_->state == Voice::State::Playing ? voice_ : nullptr;
}
bool PlayingSound::IsPlaying() const { return Own() != nullptr; }
void PlayingSound::Stop() {
  if (Voice* voice = Own()) voice->Stop();
}
void PlayingSound::SetPitch(float factor) {
  if (Voice* voice = Own()) voice->pitch = factor;
}
void PlayingSound::SetVolume(float volume) {
  if (Voice* voice = Own()) voice->volume = volume;
}
void PlayingSound::SetLoop(bool loop) {
  if (Voice* voice = Own()) voice->loop = loop;
}

}  // namespace engine
