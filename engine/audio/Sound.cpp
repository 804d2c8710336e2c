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

// Neighbours differ clearly, and no random numbers are used up.
float Sound::Spread() {
  static constexpr std::array steps = {0.0f, 0.8f, -0.6f, 0.3f, -1.0f, 1.0f, -0.3f};
  return 1 + pitchSpread_ * steps[plays_++ % steps.size()];
}

void Sound::SetNotes(std::vector<float> factors) {
  notes_ = std::move(factors);
  notes_.push_back(2 * notes_.front());
}

float Sound::InTune(float pitch) const {
  if (notes_.empty() || pitch <= 0) return pitch;
  const float octave = std::exp2(std::floor(std::log2(pitch / notes_.front())));
  return octave *
         *std::ranges::min_element(notes_, {}, [&](float note) { return std::abs(std::log(pitch / octave / note)); });
}

void Sound::Play() {
  Stop();
  if (!IsAwake() || clip_.empty()) return;
  Mixer::Options options = options_;
  options.pitch = InTune(options.pitch) * Spread();
  playing_ = Mixer::Play(clip_, options);
}
void Sound::Stop() { playing_.Stop(); }

void Sound::PlayOnce(const std::string& clip, float volume) {
  if (IsAwake()) Mixer::Play(clip, {.pitch = options_.pitch, .volume = options_.volume * volume});
}

void Sound::SetPitch(float factor) {
  options_.pitch = factor;
  playing_.SetPitch(factor);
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
