#pragma once
#include <optional>
#include <string>

#include "base/Maths.h"

namespace engine {

// The window, or the phone's screen, with its OpenGL ES 3 context. Its touches and keys reach Input, its pauses the
// game.
class Window {
 public:
  static constexpr float widest = 0.75f;  // the game's picture, as a part of its height: a tablet held upright
  // Throws with the reason. An off-screen window needs no display.
  static void Open(const std::string& title, int width, int height, bool offScreen);
  // Before that, when frames can run meanwhile: the driver of the graphics card takes a while to load.
  static void Prepare(bool offScreen = false);
  static bool IsPrepared();
  static bool IsOpen();
  static void Close();
  // For pictures that are saved: they have this size, whatever the window has. None: its own again.
  static void SetPictureSize(std::optional<base::Vec2> size);
  static int Context();  // counts the OpenGL contexts: what was made in a former one is gone
  // For tests. Does what Android may do while a game is in the background: the card forgets everything, and the window
  // gets a new context.
  static void LoseContext();
  static base::Vec2 Size();                         // of the game's picture, in pixels: never wider than that
  static base::Vec2 Room();                         // of the window, which shows the picture in its middle
  static void Pretend(int width, int height);       // both, while none is open
  static bool HandleEvents();                       // false when the player closes the window
  static void PutAway();                            // a phone shows its own home screen; a desktop keeps the window
  static bool IsHidden();                           // minimised: nobody sees or plays the game
  static bool WaitForEvents(double seconds = 1e6);  // sleeps until there are some; false when there are none
  static void ShowKeyboard(bool show);              // while the player writes; what is typed reaches Input
  static bool HasKeyboard();                        // false also when the player has put it away
  static bool HasScreenKeyboard();                  // as phones do: see TextField
  static void KeepScreenOn();                       // before, it goes dark as the phone's settings say
  // Seconds that each picture should stay on the screen: a whole number of the screen's own pictures, so that an even
  // movement looks even. That makes sixty pictures a second, or some more: 90 on a screen of 90 Hz, 72 on one of 144.
  static double PictureTime();
  static double PictureTimeAt(double refreshRate);
  static void ShowPicture();  // what was drawn into frame buffer 0
};

}  // namespace engine
