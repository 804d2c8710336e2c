#pragma once
#include <array>
#include <atomic>
#include <cstdint>
#include <string>
#include <vector>

struct stb_vorbis;

namespace engine {

using SoundFrame = std::array<std::int16_t, 2>;  // left and right

// A sound file. It is read in the background when it is first asked for, and then stays. Long ones such as music are
// decoded while they play.
class Clip {
 public:
  static Clip& Named(const std::string& name);  // never waits; main thread only

  bool IsLoading() const { return state_ == State::Loading; }
  int Rate() const { return rate_; }          // frames a second
  float Seconds() const { return seconds_; }  // its length; 0 until it is loaded

  // For the mixer, once it is loaded. `place` counts the frames that were read. Only one sound at a time can read a
  // long clip: who begins it last. Gives fewer frames than asked for at the end.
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
  std::vector<SoundFrame> frames_;  // of a short one
  std::string file_;                // of a long one
  stb_vorbis* decoder_ = nullptr;
  const void* reader_ = nullptr;
};

}  // namespace engine
