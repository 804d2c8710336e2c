#pragma once
#include <functional>

namespace engine {

// Lets the game play by itself in driven runs. Everything here is off outside of them.
class Autoplay {
 public:
  // On: the game's autoplayer turns the view, in this scene and all later ones.
  inline static bool isOn = false;
  inline static bool loses = false;  // true: the autoplayer loses on purpose

  // Set by the game, for driven runs that move the finger: how to turn the view to where the ball should fall.
  struct Way {
    float degrees = 0;             // remaining rotation; 0: nothing to do
    float degreesPerScreen = 360;  // rotation by a drag to the right over the whole width
  };
  inline static std::function<Way()> FindWay;
};

}  // namespace engine
