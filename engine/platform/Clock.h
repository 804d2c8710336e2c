#pragma once

namespace engine {

// The clocks of the frame. Game time stops in a pause. Real time stops while the game is in the background, and while
// its screen rests: without touches and movement, only one frame is drawn in a second.
class Clock {
 public:
  static constexpr float StepTime = 0.02f;  // of a physics step, in seconds of game time

  static float FrameTime();  // seconds of game time since the last frame; 0 while paused
  static float SmoothedFrameTime();
  static float RealFrameTime();
  // True if the program waited before this frame, since nothing happens on the screen. The length of such a frame says
  // nothing about the speed of the device.
  static bool HasRested();
  static double GameTime();  // since the start; constant during a frame
  static double RealTime();
  static double ForegroundTime();  // like RealTime, but also runs while the screen rests
  static double StepStart();       // the game time at which the latest physics step began
  static bool IsInStep();          // true inside callbacks of a physics step

  static float TimeScale();
  static void SetTimeScale(float scale);
  static bool IsPaused();
  static void SetPaused(bool paused);  // true stops game time, independent of the time scale

  // For the frame loop.
  static void BeginFrame(double realSeconds);  // since the last frame; game time advances by 1/3 s at most
  static void Rest();                          // HasRested returns true in the next frame
  static void StandStill(double seconds);      // adds time without frames to ForegroundTime only
  static bool BeginStep();                     // returns false if this frame has no further step
  static void EndStep();
};

}  // namespace engine
