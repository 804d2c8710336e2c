#pragma once
#include <functional>
#include <string>

namespace engine {

// Lets the player choose a picture from this device. Main thread only.
class Gallery {
 public:
  static bool IsBusy();  // the dialog has just been opened, and has not answered yet: ignore further touches
  // Asks for permission if the system requires it, then lets the player choose a picture. Calls `chosen` later with the
  // path of a PNG or JPEG file, or with an empty text if the player chose none. A build for phones must offer all
  // "image/*" files, and convert other formats.
  static void Choose(std::function<void(const std::string& file)> chosen);

  // For driven runs: from now on, Choose passes this path to `chosen` without asking the player.
  static void Pretend(const std::string& file);
};

}  // namespace engine
