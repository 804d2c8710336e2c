#pragma once
#include <span>

#include "base/Log.h"
#include "engine/scene/Component.h"

namespace engine {
class Scene;
class Turns;

// Wakes objects, puts them to sleep and destroys them, with the callbacks in their order. Only this folder uses it.
//
// A callback may do anything to any object, even to objects that still wait for their own callback. Memory is kept
// until the end of the frame, so that each of them can be checked before its callback.
class Lifecycle {
 public:
  static void Added(Component& component);     // call it when the component has been added to its object
  static void Switched(Component& component);  // call it when the component was enabled or disabled
  // Call it after a change that may activate or deactivate the object.
  static void Update(GameObject& object);
  static void SetHome(GameObject& object, Scene& scene);  // changes the HomeScene of the object and all below it
  static void Wake(Scene& scene, Scene& kept);            // wakes its objects; moves objects that outlive it to `kept`
  static void Close(Scene& scene);                        // destroys the objects of the scene

  // The steps of Destroyable::Destroy.
  static void Destroyed(GameObject& object);
  static void Destroyed(Component& component);
  static void Free(Destroyable& object);
  static void DestroyLater(Destroyable& object, float seconds);
  static void DestroyDue();
  static void FreeDestroyed();  // call it at the end of the frame

  static void TellPause(bool paused);
  static void TellFocus(bool focused);
  static void TellQuit();
  static void TellContactBegin(GameObject& object, const Contact& contact);
  static void TellContactEnd(GameObject& object, const Contact& contact);
  static void TellTriggerEnter(GameObject& object, Collider& entered);

  // Runs a callback and logs its exceptions.
  template <class Callback>
  static void Guard(const Component& component, Callback callback) {
    try {
      callback();
    } catch (...) {
      base::LogException(component.LogName());
    }
  }

 private:
  using Objects = std::span<GameObject* const>;
  static void Wake(Objects objects);
  static void Sleep(Objects objects);
  static bool TellDestroyed(Objects objects);  // returns false if no callback was left to call

  static void Activate(GameObject& object, Turns& turns);
  static void Deactivate(GameObject& object, Turns& turns);
  static void Collect(GameObject& object, Turns& turns);
  static void ExpireParts(GameObject& object);

  template <class Call>
  static void TellAwake(const GameObject& object, Call call);

  static void SetAwake(Component& component, bool awake);
  static void TellCreated(Component& component);
  static void TellEnabled(Component& component);
  static void TellDisabled(Component& component);
  static void TellDestroyed(Component& component);
};

}  // namespace engine
