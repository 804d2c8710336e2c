#pragma once

namespace engine {
class Collider;
class GameObject;
struct Contact;

// All objects of all scenes, for the frame loop and physics only.
class World {
 public:
  static void RunStepCallbacks();
  static void RunFrameCallbacks();  // OnStart of new components, then OnFrame, ordered by scene
  static void RunLateCallbacks();
  static void EndFrame();  // continues loading and unloading scenes, wakes a finished scene, frees destroyed objects
  static void Pause(bool paused);  // tells all awake components, then AppEvents
  static void Focus(bool focused);
  static void Quit();  // tells all awake components, then AppEvents; then destroys everything

  // For physics: tell all awake components of the object.
  static void BeginContact(GameObject& object, const Contact& contact);
  static void EndContact(GameObject& object, const Contact& contact);
  static void EnterTrigger(GameObject& object, Collider& other);

 private:
  static void FreeMemory();
};

}  // namespace engine
