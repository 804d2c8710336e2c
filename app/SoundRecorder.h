#pragma once
#include <array>
#include <cstdint>
#include <fstream>
#include <string>
#include <vector>

namespace app {

// Listens to a driven run. The states "loudness" (of the loudest 0.2 s since it was last asked for) and "peak" (the
// highest sample so far) tell what it hears, in decibels below the loudest that a device can play; silence is -100.
class SoundRecorder {
 public:
  SoundRecorder();
  void Hear(const std::vector<float>& samples);  // of the frame: left, right, left ...

  void Begin(const std::string& path);  // writes a WAV from now on
  void End();

 private:
  std::array<double, 12> latest_{};  // power of the latest frames
  std::size_t next_ = 0;
  double loudest_ = 0;  // power of so many frames together
  bool wasAsked_ = false;
  float peak_ = 0;
  std::ofstream file_;
  std::uint32_t written_ = 0;  // bytes of samples
};

}  // namespace app
