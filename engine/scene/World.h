#pragma once

namespace engine {
class Collider;
class GameObject;
struct Contact;

// All objects of all scenes, as the frame loop and physics see them. Only these call it.
class World {
 public:
  static void RunStepCallbacks();
  static void RunFrameCallbacks();  // OnStart of who is new, then OnFrame, in the order of the scenes
  static void RunLateCallbacks();
  static void EndFrame();  // goes on with scenes that load or unload, wakes one that is ready, frees what was destroyed
  static void Pause(bool paused);  // to every component, then AppEvents
  static void Focus(bool focused);
  static void Quit();  // to every component, then AppEvents; then destroys everything

  // For physics: to all awake components of the object.
  static void BeginContact(GameObject& object, const Contact& contact);
  static void EndContact(GameObject& object, const Contact& contact);
  static void EnterTrigger(GameObject& object, Collider& other);

 private:
  static void FreeMemory();
};

}  // namespace engine
