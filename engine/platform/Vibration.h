#pragma once

namespace engine {

// The motor of the phone.
class Vibration {
 public:
  static void Prepare();  // finds the motor, which takes a moment; otherwise the first Play does so
  static void Play(float strength, float seconds);  // strength from 0 to 1; does nothing on a device without a motor
};

}  // namespace engine
