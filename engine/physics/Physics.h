#pragma once

namespace engine {

// Moves all awake bodies by one step, then tells their components whom they touch. Only the frame loop calls this.
class Physics {
 public:
  static void Step();
};

}  // namespace engine
