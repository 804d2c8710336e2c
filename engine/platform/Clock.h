#pragma once

namespace engine {

// The clocks of the frame. Game time stands still in a pause, real time while the game is hidden or its screen rests.
class Clock {
 public:
  static constexpr float StepTime = 0.02f;  // of one physics step

  static float FrameTime();  // seconds of game time since the last frame; 0 while paused
  static float SmoothedFrameTime();
  static float RealFrameTime();
  static bool HasRested();   // the program waited before this frame, as nothing moved: it says nothing of its speed
  static double GameTime();  // since the start; the same during a whole frame
  static double RealTime();
  static double ForegroundTime();  // real time that also goes on while a calm screen stands still
  static double StepStart();       // the game time at which the latest physics step began
  static bool IsInStep();          // in a callback of a physics step

  static float TimeScale();
  static void SetTimeScale(float scale);
  static bool IsPaused();
  static void SetPaused(bool paused);  // game time stands still, whatever the time scale is meanwhile

  // For the frame loop.
  static void BeginFrame(double realSeconds);  // since the last frame; very long ones count as a third of a second
  static void Rest();                          // before the next frame
  static void StandStill(double seconds);      // in which there were no frames, and which the next one does not count
  static bool BeginStep();                     // false when this frame has no further step
  static void EndStep();
};

}  // namespace engine
