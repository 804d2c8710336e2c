#pragma once
#include <cstdint>
#include <fstream>
#include <string>
#include <vector>

namespace app {

// Listens to a driven run. The states "loudness" (of the last 0.2 s) and "peak" (the loudest moment so far) tell what
// it hears, in decibels below the loudest that a device can play; silence is -100.
class SoundRecorder {
 public:
  SoundRecorder();
  void Hear(const std::vector<float>& samples);  // of the frame: left, right, left ...

  void Begin(const std::string& path);  // writes a WAV from now on
  void End();

 private:
  static constexpr std::size_t framesHeard = 12;
  struct Frame {
    double power = 0;
    std::size_t samples = 0;
  };
  std::vector<Frame> latest_ = std::vector<Frame>(framesHeard);
  std::size_t next_ = 0;
  float peak_ = 0;
  std::ofstream file_;
  std::uint32_t written_ = 0;  // bytes of samples
};

}  // namespace app
