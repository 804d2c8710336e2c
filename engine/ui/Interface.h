#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/Maths.h"

namespace engine {

// All canvases together, for the frame loop, the renderer and driven runs.
class Interface {
 public:
  // Tolerances for imprecise fingers, in canvas units; 16 are about a millimetre on a phone. `fingertip`: smaller
  // controls take touches as if they had this size, but only on an element that takes touches as well, such as the
  // panel of a popup. Beside a control that lies over the world, a touch belongs to the world.
  static constexpr float fingertip = 120;
  static constexpr float tremble = 40;  // a finger may leave its control by this distance and still press it

  // A drag is no tap. When the finger has moved further than a tap does, a list around the pressed control takes over
  // the touch (Element::TakesDrag), or else an element behind the control. The control is also released if the same
  // drag goes sideways and so turns the tower (Pointer::AwaitDrag). Elsewhere, as on a plain popup, a finger may slide
  // on the control as far as it likes.

  // Passes this frame's touch to the elements under it. Only one touch is active at a time: a new finger on the
  // interface cancels the former press, so that the player cannot get two conflicting things at once.
  static void HandleTouches();
  // Raised before a new press reaches the controls. A subscriber may still change whether they are interactable.
  inline static base::Event<> BeforePress;
  static bool TakesTouchAt(base::Vec2 pixel);  // `pixel` is from the lower left of the screen
  static void LayOut();
  // Call once per frame. True if nothing has appeared, vanished or moved far since the last call, and no bar was
  // filling. Swaying, scaling or slowly rotating in place is calm, and so are changing texts.
  static bool WasCalm();
  static void AskForPictures();  // lets the atlas load all visible pictures; call it before drawing a frame
  static bool HidesWorld();   // true if a popup's background or a page covers the world, so that it need not be drawn
  static float HiddenFoot();  // the share of the screen's height, from below, where the interface covers the world
  static void Draw();         // over the content of the current frame buffer
  static void DrawAgain();    // repeats the last Draw, without changes made since
  static void SetShown(bool shown);  // false: the interface is neither drawn nor touchable

  static void SetTakesTouches(bool takes);  // false: nothing reacts, and a present press is cancelled

  // What a player sees: visible, uncovered controls and texts, the topmost first.
  struct Seen {
    std::string name;  // of the object
    std::string text;
    base::Vec2 from, to;  // pixels from the lower left
    bool takesTaps = false;
    bool isHeldBack = false;  // its group does not take touches now, such as a popup that has just appeared
  };
  static std::vector<Seen> WhatIsSeen();
};

}  // namespace engine
