#include "engine/audio/Mixer.h"

#include <algorithm>
#include <atomic>
#include <cmath>

#include "engine/audio/Clip.h"
#include "engine/platform/SoundDevice.h"

namespace engine {

// The main thread takes a free voice, sets it up and makes it play; from then on only the device's thread frees it.
struct Voice {
  enum class State { Free, Playing, Stopping };
  std::atomic<State> state = State::Free;
  std::atomic<float> pitch, volume;
  std::atomic<bool> loop;
  unsigned number = 0;  // tells its sounds apart; main thread

  Clip* clip = nullptr;
  std::size_t read = 0;               // frames of the clip
  std::array<SoundFrame, 256> block;  // the latest of them
  int inBlock = 0, blockSize = 0;
  std::array<float, 2> from, to;  // the sound is between these two frames
  double between = 0;
  float loudness = 0;
  bool begun = false;

  void Begin(Clip& what, const Mixer::Options& options);
  bool Mix(float* samples, int count, float master);
  bool Next();
};

namespace {
std::array<Voice, 64> voices;
std::atomic<float> masterVolume = 1;
}  // namespace

void Voice::Begin(Clip& what, const Mixer::Options& options) {
  ++number;
  pitch = options.pitch;
  volume = options.volume;
  loop = options.loop;
  clip = &what;
  read = 0;
  inBlock = blockSize = 0;
  begun = false;
  state = State::Playing;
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

// False when the sound has ended.
bool Voice::Mix(float* samples, int count, float master) {
  if (clip->IsLoading()) return state != State::Stopping;
  const bool stops = state == State::Stopping;
  const float target = stops ? 0 : volume * master;
  if (!begun) {
    begun = true;
    loudness = target;
    between = 0;
    to = {};
    if (!Next() || !Next()) return false;
  }
  const double step = std::max(pitch.load(), 0.0f) * clip->Rate() / SoundDevice::Rate;
  const float change = (target - loudness) / static_cast<float>(count);  // a jump would be heard
  for (int i = 0; i < count; ++i) {
    loudness += change;
    const auto t = static_cast<float>(between);
    samples[2 * i] += (from[0] + (to[0] - from[0]) * t) * loudness;
    samples[2 * i + 1] += (from[1] + (to[1] - from[1]) * t) * loudness;
    for (between += step; between >= 1; --between) {
      if (!Next()) return false;
    }
  }
  loudness = target;
  return !stops;
}

PlayingSound Mixer::Play(const std::string& clip, const Options& options) {
  SoundDevice::SetFill(Fill);
  PlayingSound sound;
  const auto free = std::ranges::find_if(voices, [](const Voice& voice) { return voice.state == Voice::State::Free; });
  if (free == voices.end()) return sound;  // nobody would hear one more
  free->Begin(Clip::Named(clip), options);
  sound.voice_ = &*free;
  sound.number_ = free->number;
  return sound;
}

void Mixer::SetVolume(float volume) { masterVolume = std::max(volume, 0.0f); }

void Mixer::Fill(float* samples, int count) {
  for (Voice& voice : voices) {
    if (voice.state == Voice::State::Free) continue;
    if (!voice.Mix(samples, count, masterVolume)) voice.state = Voice::State::Free;
  }
  for (int i = 0; i < 2 * count; ++i) samples[i] = std::tanh(samples[i]);  // many sounds together stay clean
}

Voice* PlayingSound::Own() const {
  return voice_ && voice_->number == number_ && voice_->state == Voice::State::Playing ? voice_ : nullptr;
}
bool PlayingSound::IsPlaying() const { return Own() != nullptr; }
void PlayingSound::Stop() {
  auto playing = Voice::State::Playing;
  if (Voice* voice = Own()) voice->state.compare_exchange_strong(playing, Voice::State::Stopping);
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
