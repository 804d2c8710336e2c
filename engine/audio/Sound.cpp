#include "engine/audio/Sound.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/audio/Clip.h"

namespace engine {

void Sound::SetClip(const std::string& name) {
  clip_ = name;
  if (!name.empty()) Clip::Named(name);
}

float Sound::Seconds() const { return clip_.empty() ? 0 : Clip::Named(clip_).Seconds(); }

// Successive values differ clearly, and no random numbers are used.
float Sound::Spread() {
  static constexpr std::array steps = {0.0f, 0.8f, -0.6f, 0.3f, -1.0f, 1.0f, -0.3f};
  return 1 + pitchSpread_ * steps[plays_++ % steps.size()];
}

static float NearestNote(float pitch) {
  static constexpr std::array octave = {1.0f, 16 / 15.0f, 6 / 5.0f, 4 / 3.0f, 3 / 2.0f, 8 / 5.0f, 9 / 5.0f, 2.0f};
  const float base = std::exp2(std::floor(std::log2(pitch)));
  return base *
         *std::ranges::min_element(octave, {}, [&](float note) { return std::abs(std::log(pitch / base / note)); });
}

Mixer::Options Sound::Heard() const {
  Mixer::Options options = options_;
  if (isInTune_ && options.pitch > 0) options.pitch = NearestNote(options.pitch);
  return options;
}

void Sound::Play() {
  Stop();
  if (!IsAwake() || clip_.empty()) return;
  Mixer::Options options = Heard();
  options.pitch *= Spread();
  playing_ = Mixer::Play(clip_, options);
}
void Sound::Stop() { playing_.Stop(); }

PlayingSound Sound::PlayOnce(const std::string& clip, float volume) {
  if (!IsAwake() || clip.empty()) return {};
  Mixer::Options options = Heard();
  options.volume *= volume;
  options.loop = false;
  return Mixer::Play(clip, options);
}

void Sound::SetPitch(float factor) {
  options_.pitch = factor;
  playing_.SetPitch(Heard().pitch);
}
void Sound::SetVolume(float volume) {
  options_.volume = volume;
  playing_.SetVolume(volume);
}
void Sound::SetLoop(bool loop) {
  options_.loop = loop;
  playing_.SetLoop(loop);
}

void Sound::SetMasterVolume(float volume) { Mixer::SetVolume(volume); }

}  // namespace engine
