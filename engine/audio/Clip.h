#pragma once
#include <array>
#include <atomic>
#include <cstdint>
#include <string>
#include <vector>

struct stb_vorbis;

namespace engine {

using SoundFrame = std::array<std::int16_t, 2>;  // left and right

// A sound file. The first call of Named starts to read it in the background; then it stays loaded. Long clips such as
// music are decoded while they play.
class Clip {
 public:
  static Clip& Named(const std::string& name);  // never blocks; main thread only

  bool IsLoading() const { return state_ == State::Loading; }
  int Rate() const { return rate_; }          // frames per second
  float Seconds() const { return seconds_; }  // the length; 0 until the clip is loaded

  // For the mixer, once the clip is loaded. Reads `count` frames from `place` on, or fewer at the end of the clip.
  // Advances `place`, and returns the number of frames. A long clip can only be read from its start on, by one reader
  // at a time: when a reader begins at place 0, Read returns -1 to all earlier readers from then on.
  int Read(SoundFrame* frames, int count, std::size_t& place, const void* reader);

 private:
  enum class State { Loading, Ready, Missing };
  explicit Clip(std::string name) : name_(std::move(name)) {}
  void Load();
  void Decode();

  std::string name_;
  std::atomic<State> state_ = State::Loading;
  int rate_ = 0;
  std::atomic<float> seconds_ = 0;
  std::vector<SoundFrame> frames_;  // only of a short clip
  std::string file_;                // only of a long clip
  stb_vorbis* decoder_ = nullptr;
  const void* reader_ = nullptr;
};

}  // namespace engine
