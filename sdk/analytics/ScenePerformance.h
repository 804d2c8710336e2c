#pragma once
#include "base/Ref.h"
#include "sdk/analytics/Properties.h"

namespace sdk {

// Measures the frames of a scene and the game's memory while the object exists. Time in the background does not count,
// nor do frames after a rest of the screen (Clock::HasRested). Main thread only.
class ScenePerformance : public base::Referable {
 public:
  explicit ScenePerformance(std::string scene);

  int Frames() const { return frames_; }
  int BadFrames() const { return bad_; }            // below 30 fps, including the terrible ones
  int TerribleFrames() const { return terrible_; }  // below 15 fps
  // Returns the properties of the event "performance_metrics". Call it only when Frames() is above 0.
  Properties ToProperties() const;

 private:
  void AddFrame();
  void AddMemory();

  const std::string scene_;
  bool wasAway_ = false;  // the game was in the background since the last frame
  int frames_ = 0, bad_ = 0, terrible_ = 0;
  double time_ = 0, sum_ = 0, squares_ = 0, lowest_ = 1e9, highest_ = 0;
  int memoryWarnings_ = 0;
  int looks_ = 0;  // measurements of the memory
  double memory_ = 0, leastMemory_ = 1e9, mostMemory_ = 0;
};

}  // namespace sdk
