#pragma once
#include <vector>

namespace engine {

// The phone's loudspeaker, filled by the mixer. Without a device the game continues in silence. It tries to open one
// when the player returns to the game, and every few seconds.
class SoundDevice {
 public:
  static constexpr int Rate = 48'000;  // samples per second; each is a left and a right float from -1 to 1

  // The mixer's function that adds sound to `count` zeroed samples. It must not block. Called on the device's thread,
  // or on the main thread while there is no device.
  using Fill = void (*)(float* samples, int count);
  static void SetFill(Fill fill);

  // The program opens and closes the device. It is silent while the game is in the background.
  static void Open();
  static void Close();

  // Without a device, as in driven runs: calls `fill` for this much time and returns the samples.
  static const std::vector<float>& Step(double seconds);
};

}  // namespace engine
