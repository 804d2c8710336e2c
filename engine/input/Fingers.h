#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "base/Maths.h"

namespace engine {

// The fingers on the screen, and the mouse, as the game sees them during a whole frame. Positions in pixels from the
// lower left.
//
// One of them plays: the first one that comes down. The next one takes its place while the first rests on the
// interface, or lies at the side of the screen and has hardly moved: that finger only holds the phone. When the playing
// finger goes up, another one that is still down beside the interface takes over as soon as it moves. It counts as
// pressed then, where it rested, and as long as it has hardly moved it makes room for a new one. Any other finger can
// only tap the interface.
//
// A phone takes three or more fingers away for gestures of its own, such as a screenshot. SDL reports that as releases:
// three fingers that go up together count as cancelled.
class Fingers {
 public:
  enum class Touch { Press, Move, Release, Cancel };
  struct Finger {
    std::int64_t number = 0;
    base::Vec2 position;  // where it was last, when it is up
    bool isHeld = false, wasPressed = false, wasReleased = false;
    bool wasCancelled = false;  // released by the device, not by the player
    bool isOnUi = false;        // it came down there
  };

  Fingers() = default;
  Fingers(const Fingers&) = delete;
  Fingers& operator=(const Fingers&) = delete;

  // Counts from the next frame on, or from a later one: each press and each release has its own frame, so that none is
  // lost, and is seen where it happened, also when the finger has moved on.
  void Report(Touch touch, base::Vec2 pixel, std::int64_t number);
  void BeginFrame();

  const Finger& Playing() const { return *playing_; }
  bool TookOver() const { return tookOver_; }  // that one, in this frame
  const Finger* OnUi() const;  // the last one that came down there, until the frame in which it goes up; else none

 private:
  struct Reported {
    Touch touch;
    base::Vec2 pixel;
    std::int64_t number;
  };
  struct Known : Finger {
    base::Vec2 latest;  // ahead of its position in a frame in which it came down and moved on
    base::Vec2 rested;  // where it came down, or where it was when the playing finger went up
    float Way() const;  // from there, in widths of the screen
  };
  bool Apply(const Reported& report);  // false: it has to wait for the next frame
  void ComeDown(Known& finger);
  void LetAnotherTakeOver();

  std::vector<Reported> reports_;
  std::array<Known, 5> fingers_;  // more of them do nothing
  Known* playing_ = &fingers_[0];
  Known* tapping_ = &fingers_[0];  // the last one that came down on the interface
  Known* changed_ = nullptr;       // came down, took over or went up in this frame
  bool tookOver_ = false;
  bool hasLeft_ = false;    // the one that played, and nobody has taken its place
  bool makesRoom_ = false;  // the playing finger took over, or lies at the side, and may still only rest
};

}  // namespace engine
