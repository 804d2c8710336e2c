#pragma once
#include <string>

#include "base/Maths.h"

namespace engine {

// The window, or the phone's screen, with its OpenGL ES 3 context. Its touches and keys reach Input, its pauses the
// game.
class Window {
 public:
  // Throws with the reason. An off-screen window needs no display.
  static void Open(const std::string& title, int width, int height, bool offScreen);
  static bool IsOpen();
  static void Close();
  static int Context();                        // counts the OpenGL contexts: what was made in a former one is gone
  static base::Vec2 Size();                    // pixels
  static void Pretend(int width, int height);  // its size while none is open
  static bool HandleEvents();                  // false when the player closes the window
  static void ShowKeyboard(bool show);         // while the player writes; what is typed reaches Input
  static void ShowPicture();                   // what was drawn into frame buffer 0
};

}  // namespace engine
