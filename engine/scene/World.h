#pragma once

namespace engine {

// All objects of all scenes, as the frame loop sees them. Only the loop calls this.
class World {
 public:
  static void RunStepCallbacks();
  static void RunFrameCallbacks();  // OnStart of who is new, then OnFrame, in the order of the scenes
  static void RunLateCallbacks();
  static void EndFrame();  // frees what was destroyed, goes on with scenes that load or unload, wakes one that is ready
  static void Pause(bool paused);  // to every component, then AppEvents
  static void Focus(bool focused);
  static void Quit();  // OnQuit, then destroys everything
};

}  // namespace engine
