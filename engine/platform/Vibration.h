#pragma once

namespace engine {

// The motor of the phone.
class Vibration {
 public:
  static void Prepare();                            // finds the motor, which takes a moment; before the first Play
  static void Play(float strength, float seconds);  // strength up to 1; nothing happens on a device without a motor
};

}  // namespace engine
