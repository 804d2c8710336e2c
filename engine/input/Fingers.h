#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "base/Maths.h"

namespace engine {

// The state of all fingers on the screen, and of the mouse. It stays the same during a whole frame. Positions are in
// pixels from the lower left.
//
// One finger plays: the first that comes down. If the playing finger is on the interface, the next finger that comes
// down replaces it. A playing finger that lies at the side of the screen and has hardly moved only holds the phone: the
// next finger that comes down outside the interface replaces it. When the playing finger goes up, another finger that
// is still down outside the interface takes over as soon as it moves. This finger then counts as pressed at the place
// where it rested, and a new finger can replace it until it has moved 4 % of the screen's width. All other fingers can
// only tap the interface.
//
// A phone takes over three or more fingers for its own gestures, such as a screenshot. SDL reports them as released, so
// three fingers that go up together count as cancelled.
class Fingers {
 public:
  enum class Touch { Press, Move, Release, Cancel };
  struct Finger {
    std::int64_t number = 0;
    base::Vec2 position;  // the last one, if the finger is up
    bool isHeld = false, wasPressed = false, wasReleased = false;
    bool wasCancelled = false;  // released by the device, not by the player
    bool isOnUi = false;        // it came down on the interface
  };

  Fingers() = default;
  Fingers(const Fingers&) = delete;
  Fingers& operator=(const Fingers&) = delete;

  // Takes effect in the next frame or later. Each press and each release gets its own frame, so that none is lost, and
  // keeps the position where it happened, even if the finger has moved on since.
  void Report(Touch touch, base::Vec2 pixel, std::int64_t number);
  void BeginFrame();

  const Finger& Playing() const { return *playing_; }
  // True in the frame in which a finger that was already down becomes the playing finger.
  bool TookOver() const { return tookOver_; }
  // Returns the finger that came down on the interface last. Null after the frame in which it went up.
  const Finger* OnUi() const;

 private:
  struct Reported {
    Touch touch;
    base::Vec2 pixel;
    std::int64_t number;
  };
  struct Known : Finger {
    base::Vec2 latest;  // newer than `position` in a frame in which the finger came down and moved on
    base::Vec2 rested;  // where it came down, or where it was when the playing finger went up
    float Way() const;  // distance from `rested`, in widths of the screen
  };
  bool Apply(const Reported& report);  // returns false if the report must wait for the next frame
  void ComeDown(Known& finger);
  void LetAnotherTakeOver();

  std::vector<Reported> reports_;
  std::array<Known, 5> fingers_;  // further fingers are ignored
  Known* playing_ = &fingers_[0];
  Known* tapping_ = &fingers_[0];  // the last one that came down on the interface
  Known* changed_ = nullptr;       // the finger that came down, took over or went up in this frame
  bool tookOver_ = false;
  bool hasLeft_ = false;    // the playing finger went up, and no other has taken over
  bool makesRoom_ = false;  // `playing_` took over or lies at the side, and has hardly moved
};

}  // namespace engine
