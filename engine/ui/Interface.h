#pragma once
#include <string>
#include <vector>

#include "base/Maths.h"

namespace engine {

// All canvases together, as the frame loop, the renderer and driven runs see them.
class Interface {
 public:
  // Fingers are thick and tremble. In canvas units, of which a phone has 16 to the millimetre:
  static constexpr float fingertip = 120;  // a smaller control also takes what comes down close beside it on its panel
  static constexpr float tremble = 40;     // a finger that leaves its control by less still presses it

  // Gives this frame's touch to the elements under it. There is one at a time: what a finger has pressed lets go when
  // another one comes down on the interface, so that nobody gets two things that exclude each other.
  static void HandleTouches();
  static bool TakesTouchAt(base::Vec2 pixel);  // something there does, from the lower left of the screen
  static void LayOut();
  // Since the last call, once in a frame, nothing came, went or moved far, and no bar fills. What sways, grows or
  // slowly turns on its place is calm, and so are texts that change.
  static bool WasCalm();
  static void AskForPictures();      // before a frame is drawn
  static bool HidesWorld();          // a popup's ground or a page covers the world; it needs no new picture
  static float HiddenFoot();         // the part of the screen's height, from below, where it covers the world
  static void Draw();                // over what is there, with the current frame buffer
  static void DrawAgain();           // the same as the last Draw, whatever has changed since
  static void SetShown(bool shown);  // off: pictures are without it, and nothing reacts

  static void SetTakesTouches(bool takes);  // off: nothing reacts, a pressed element lets go

  // What a player sees: controls and texts that are visible and not covered, from the top down.
  struct Seen {
    std::string name;  // of the object
    std::string text;
    base::Vec2 from, to;  // pixels from the lower left
    bool takesTaps = false;
    bool isHeldBack = false;  // it lies in a group that takes no taps now, such as a popup that has just appeared
  };
  static std::vector<Seen> WhatIsSeen();
};

}  // namespace engine
