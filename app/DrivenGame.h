#pragma once
#include <functional>
#include <optional>
#include <string>

#include "app/Finger.h"
#include "app/Rest.h"
#include "app/SoundRecorder.h"
#include "base/Random.h"
#include "base/Time.h"

namespace app {

// The game in a driven run: it sees a device, a calendar and touches that are the same each time.
class DrivenGame {
 public:
  explicit DrivenGame(std::function<void()> start);

  // Before the first frame.
  int seed = 1;
  base::Date date = base::Date::Parse("2026-03-01 10:00");  // goes on with the game
  std::string language = "en";
  bool online = true;
  std::string photo;  // a file, for whoever asks the player for one

  void SetOnline(bool isOnline);            // at any time
  void SetSize(float width, float height);  // of the screen; at any time
  bool HasStarted() const { return started_; }
  void RunFrame();                                                           // the first one opens the game
  void RunFrames(double seconds, const std::function<bool()>& isDone = {});  // or until it is done
  // How long frames take, in milliseconds: as chance will have it, and now and then one of them much longer. Without a
  // call there are sixty a second, all the same.
  void SetFrames(double shortest, double longest);
  static int FramesIn(double seconds);       // of sixty a second
  double Frames() const { return frames_; }  // of these, how many have gone by; a longer one counts as several
  void Leave(double seconds);                // the game waits in the background
  void Idle(double seconds);                 // it rests meanwhile as in a player's hands
  void Film(const std::string& folder, double seconds);  // a picture every so many seconds from now on; 0 ends it
  void Draw();  // gives it a picture, from now on: most runs need none, and save its second
  void End();   // as when the player leaves

  void Tap(base::Vec2 place);
  void Drag(base::Vec2 target, double seconds);  // from where the finger is

  Finger finger;
  Finger otherFinger{2};               // stays as it is until a script changes them
  SoundRecorder sound;                 // hears what a player would hear
  std::optional<FingerPlayer> player;  // while there is one, it has the finger whenever the script does not use it

 private:
  void Start();
  void MovePlayer();
  void DrawNextFrame();
  void Pass(double seconds, void (*run)(double seconds));
  void TakePicture();

  std::function<void()> start_;
  base::Vec2 size_{540, 960};  // of the picture
  bool started_ = false;
  double frames_ = 0;
  double nextFrame_ = 1;  // how long it will take
  double shortestFrame_ = 1, longestFrame_ = 1;
  base::Random lengths_{1};
  Rest rest_;
  std::string film_;  // its folder
  int filmStep_ = 0;  // in frames
};

}  // namespace app
