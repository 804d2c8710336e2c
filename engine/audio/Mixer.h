#pragma once
#include <string>

namespace engine {

// Controls a sound that was started. Copies control the same sound. All calls are harmless after its end.
class PlayingSound {
 public:
  bool IsPlaying() const;
  void Stop();
  void SetPitch(float factor);
  void SetVolume(float volume);
  void SetLoop(bool loop);

 private:
  friend class Mixer;
  struct Voice* Own() const;  // null after the sound's end
  struct Voice* voice_ = nullptr;
  unsigned number_ = 0;
};

// Mixes all playing sounds for the loudspeaker. The main thread starts and stops sounds, the device's thread fetches
// samples; neither blocks the other. A clip that is started twice at the same moment plays once. A clip that already
// plays four times loses its oldest sound when it is started again.
class Mixer {
 public:
  struct Options {
    float pitch = 1;
    float volume = 1;
    bool loop = false;  // for music: it fades in and out, and becomes quieter while other sounds are loud
  };
  static PlayingSound Play(const std::string& clip, const Options& options);
  static void SetVolume(float volume);

  static void Fill(float* samples, int count);  // see SoundDevice
};

}  // namespace engine
