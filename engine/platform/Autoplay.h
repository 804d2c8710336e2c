#pragma once
#include <functional>

namespace engine {

// How a driven run lets the game play itself. Outside of driven runs all of it is off.
class Autoplay {
 public:
  // On: the game's own autoplayer turns the view, in this scene and in later ones.
  inline static bool isOn = false;
  inline static bool loses = false;  // on purpose, while it is on

  // Set by the game for a driven run that moves the finger itself: the way to where the ball should fall.
  struct Way {
    float degrees = 0;             // still to turn; 0 when there is nothing to do
    float degreesPerScreen = 360;  // that a drag to the right over the whole width turns
  };
  inline static std::function<Way()> FindWay;
};

}  // namespace engine
