#pragma once
#include <optional>
#include <string>

#include "base/Maths.h"

namespace engine {

// The window, or the phone's screen, with its OpenGL ES 3 context. Passes touches and keys to Input, and tells the
// scenes when the game is hidden and shown again.
class Window {
 public:
  // Largest width of the game's picture, as a share of its height. Off-screen pictures may be wider.
  static constexpr float widest = 0.75f;
  // Throws with the reason. An off-screen window needs no display.
  static void Open(const std::string& title, int width, int height, bool offScreen);
  // Begins to load the graphics driver on another thread. Throws if there is no display. Without this call, Open loads
  // the driver and blocks for a while. To run frames meanwhile, call Open only when IsPrepared returns true.
  static void Prepare(bool offScreen = false);
  static bool IsPrepared();
  static bool IsOpen();
  static void Close();
  // Gives the game's picture another size than the window, to save it to a file. Null: the size follows the window
  // again.
  static void SetPictureSize(std::optional<base::Vec2> size);
  static int Context();  // number of the present OpenGL context; objects of earlier contexts are gone
  // For tests. Does what Android may do to a game in the background: deletes all data on the graphics card, and gives
  // the window a new context.
  static void LoseContext();
  static base::Vec2 Size();                         // size of the game's picture in pixels; see `widest`
  static base::Vec2 Room();                         // size of the window in pixels; the picture is in its middle
  static void Pretend(int width, int height);       // sets both sizes while no window is open
  static bool HandleEvents();                       // returns false when the player closes the window
  static void PutAway();                            // shows the phone's home screen; only on Android
  static bool IsHidden();                           // minimised: the player does not see the game
  static bool WaitForEvents(double seconds = 1e6);  // blocks until there are events; false if none came
  static void ShowKeyboard(bool show);              // call with true while the player writes; Input receives the text
  static bool HasKeyboard();                        // false also after the player has closed the keyboard
  static bool HasScreenKeyboard();                  // true on phones; see TextField
  static void KeepScreenOn();                       // from now on, the phone does not switch off the screen by itself
  // Seconds that each picture should stay on the screen: a whole number of its refreshes, so that even movements look
  // even. This gives 60 pictures per second or slightly more: 90 on a 90 Hz screen, 72 at 144 Hz.
  static double PictureTime();
  static double PictureTimeAt(double refreshRate);
  static void ShowPicture();  // shows the content of frame buffer 0
};

}  // namespace engine
