#pragma once
#include <functional>
#include <string>

namespace engine {

// The player's own pictures on this device. Main thread.
class Gallery {
 public:
  static bool IsBusy();  // he is choosing
  // Lets him choose one, and asks for the permission first when the system wants it. Answers later with the file, or
  // with nothing when he has chosen none. A PNG or JPEG: a phone offers all that are "image/*", and converts the
  // others.
  static void Choose(std::function<void(const std::string& file)> chosen);

  static void Pretend(const std::string& file);  // for driven runs: he chooses this one, without being asked
};

}  // namespace engine
