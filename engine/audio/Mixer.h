#pragma once
#include <string>

namespace engine {

// A sound that was started. Copies control the same one; all is harmless when it has ended.
class PlayingSound {
 public:
  bool IsPlaying() const;
  void Stop();
  void SetPitch(float factor);
  void SetVolume(float volume);
  void SetLoop(bool loop);

 private:
  friend class Mixer;
  struct Voice* Own() const;  // null when it has ended
  struct Voice* voice_ = nullptr;
  unsigned number_ = 0;
};

// Adds up all sounds that play, for the loudspeaker. The game starts and stops them on the main thread, the device asks
// for samples on its own; neither waits for the other. The same clip twice at the same moment is heard once.
class Mixer {
 public:
  struct Options {
    float pitch = 1;
    float volume = 1;
    bool loop = false;  // as music: it fades in and out, and makes room for what is loud
  };
  static PlayingSound Play(const std::string& clip, const Options& options);
  static void SetVolume(float volume);

  static void Fill(float* samples, int count);  // see SoundDevice
};

}  // namespace engine
