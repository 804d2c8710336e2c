#include "engine/audio/Sound.h"

#include "engine/audio/Clip.h"

namespace engine {

void Sound::SetClip(const std::string& name) {
  clip_ = name;
  if (!name.empty()) Clip::Named(name);
}

void Sound::Play() {
  Stop();
  if (IsAwake() && !clip_.empty()) playing_ = Mixer::Play(clip_, options_);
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
