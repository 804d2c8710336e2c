#pragma once

namespace engine {

// The log of the phone's system: logcat on Android, the device console on iPhones.
class SystemLog {
 public:
  // Call it when the program starts. On a phone, where nobody sees the standard error output, it calls Use. On a
  // desktop, it does nothing.
  static void UseOnPhones();
  static void Use();  // from now on, the game's log is written to the system's log
};

}  // namespace engine
