#pragma once

namespace engine {

// Moves all awake bodies by one step, then reports contacts to their components. Only the frame loop calls this.
class Physics {
 public:
  static void Step();
};

}  // namespace engine
