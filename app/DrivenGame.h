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

// The game in a driven run, with a simulated device, date and touches, so that runs can be repeated.
class DrivenGame {
 public:
  explicit DrivenGame(std::function<void()> start);

  // Set these before the first frame.
  int seed = 1;
  base::Date date = base::Date::Parse("2026-03-01 10:00");  // advances with the game
  std::string language = "en";
  std::string country = "US";  // where the player is; no law there asks for consent
  bool online = true;
  std::string photo;  // the file that the player chooses when asked for a photo

  void SetOnline(bool isOnline);            // may be called at any time
  void SetSize(float width, float height);  // sets the size of the screen; may be called at any time
  bool HasStarted() const { return started_; }
  void RunFrame();                                                           // the first call opens the game
  void RunFrames(double seconds, const std::function<bool()>& isDone = {});  // ends early if `isDone` returns true
  // Sets the length of frames to random values in this range, in milliseconds, with rare longer ones. By default all
  // frames take 1/60 s.
  void SetFrames(double shortest, double longest);
  static int FramesIn(double seconds);       // number of frames in this time, at 60 per second
  double Frames() const { return frames_; }  // the time that has passed, in frames of 1/60 s
  void Leave(double seconds);                // puts the game into the background
  void Idle(double seconds);                 // like RunFrames, but skips frames while nothing happens, see Rest
  void Film(const std::string& folder, double seconds);  // saves a picture every `seconds` from now on; 0 stops
  void Draw();  // call before saving a picture: the first call opens the renderer, which takes a second
  void End();   // ends the game as if the player closes it

  void Tap(base::Vec2 place);
  void Drag(base::Vec2 target, double seconds);  // moves `finger` from its present place, without press and release

  Finger finger;
  Finger otherFinger{2};               // `player` does not move it
  SoundRecorder sound;                 // records what a player would hear
  std::optional<FingerPlayer> player;  // if set, moves `finger` while the script does not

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
  double nextFrame_ = 1;
  double shortestFrame_ = 1, longestFrame_ = 1;
  base::Random lengths_{1};
  Rest rest_;
  std::string film_;
  int filmStep_ = 0;  // frames between two pictures
};

}  // namespace app
