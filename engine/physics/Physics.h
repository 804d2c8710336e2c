#pragma once

namespace engine {

// Moves each enabled Body by one step, then runs the contact callbacks of components. Only the frame loop calls this.
class Physics {
 public:
  static void Step();
};

}  // namespace engine
