#pragma once
#include <array>
#include <cstdint>
#include <fstream>
#include <string>
#include <vector>

namespace app {

// Records the sound of a driven run. A script can check two states: "loudness" (of the loudest 0.2 s since the last
// query) and "peak" (the highest sample so far). Both are in decibels relative to the loudest sound that a device can
// play; silence is -100.
class SoundRecorder {
 public:
  SoundRecorder();
  void Hear(const std::vector<float>& samples);  // the samples of a frame: left, right, left ...

  void Begin(const std::string& path);  // starts writing a WAV file
  void End();

 private:
  std::array<double, 12> latest_{};  // power of the latest frames
  std::size_t next_ = 0;
  double loudest_ = 0;  // highest sum of `latest_` since the last query
  bool wasAsked_ = false;
  float peak_ = 0;
  std::ofstream file_;
  std::uint32_t written_ = 0;  // bytes of samples
};

}  // namespace app
