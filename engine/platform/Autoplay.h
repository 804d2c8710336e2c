#pragma once
#include <functional>

namespace engine {

// Lets driven runs switch on the autoplayers of the game. The debug screen has a switch of its own, and does not use
// this class.
class Autoplay {
 public:
  // True: the game's autoplayer turns the view, in this scene and all later ones.
  inline static bool isOn = false;
  inline static bool loses = false;  // true: the autoplayer loses on purpose

  // How to turn the view so that the ball falls where it should. The game sets FindWay, and driven runs that move the
  // finger call it.
  struct Way {
    float degrees = 0;             // remaining rotation; 0: nothing to do
    float degreesPerScreen = 360;  // rotation by a drag to the right over the whole width
  };
  inline static std::function<Way()> FindWay;
};

}  // namespace engine
