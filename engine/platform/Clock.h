#pragma once

namespace engine {

// The clocks of the frame. Game time stops in a pause, real time while the game is hidden or its screen rests.
class Clock {
 public:
  static constexpr float StepTime = 0.02f;  // of game time

  static float FrameTime();  // seconds of game time since the last frame; 0 while paused
  static float SmoothedFrameTime();
  static float RealFrameTime();
  static bool HasRested();   // the program slept before this frame: its length says nothing about the speed
  static double GameTime();  // since the start; constant during a frame
  static double RealTime();
  static double ForegroundTime();  // like RealTime, but also runs while a calm screen rests
  static double StepStart();       // the game time at which the latest physics step began
  static bool IsInStep();          // true inside callbacks of a physics step

  static float TimeScale();
  static void SetTimeScale(float scale);
  static bool IsPaused();
  static void SetPaused(bool paused);  // true stops game time, independent of the time scale

  // For the frame loop.
  static void BeginFrame(double realSeconds);  // seconds since the last frame; clamped to a third of a second
  static void Rest();                          // the program slept before the next frame
  static void StandStill(double seconds);      // skips time without frames: the next frame does not count it
  static bool BeginStep();                     // returns false if this frame has no further step
  static void EndStep();
};

}  // namespace engine
