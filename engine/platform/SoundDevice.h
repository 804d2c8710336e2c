#pragma once
#include <vector>

namespace engine {

// The phone's loudspeaker. The mixer fills it. Without a device the game plays on in silence, and looks for one from
// time to time.
class SoundDevice {
 public:
  static constexpr int Rate = 48'000;  // samples a second, each a left and a right float from -1 to 1

  // The mixer, once. `fill` is called on the device's own thread and must not wait; the samples are zero before.
  using Fill = void (*)(float* samples, int count);
  static void SetFill(Fill fill);

  // The program. Silent while the game is in the background.
  static void Open();
  static void Close();

  // In a driven run no device is open: this calls `fill` for so much time, and gives what would have been heard.
  static const std::vector<float>& Step(double seconds);
};

}  // namespace engine
