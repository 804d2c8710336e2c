#pragma once
#include <span>

#include "base/Log.h"
#include "engine/scene/Component.h"

namespace engine {
class Scene;
class Turns;

// Wakes objects up, sends them to sleep and destroys them, with the callbacks in their order. Only this folder uses it.
//
// A callback may do anything to any object, also to those whose turn is still to come. Memory stays until the end of
// the frame, so that each of them can be asked whether its turn still stands.
class Lifecycle {
 public:
  static void Added(Component& component);                // to an object
  static void Switched(Component& component);             // on or off
  static void Update(GameObject& object);                 // after anything that decides whether it is active
  static void SetHome(GameObject& object, Scene& scene);  // it and all below belong there from now on
  static void Wake(Scene& scene, Scene& kept);            // with those that move on to the kept ones
  static void Close(Scene& scene);                        // destroys all that is in it

  // Steps of Destroyable::Destroy.
  static void Destroyed(GameObject& object);
  static void Destroyed(Component& component);
  static void Free(Destroyable& object);
  static void DestroyLater(Destroyable& object, float seconds);
  static void DestroyDue();
  static void FreeDestroyed();  // at the end of the frame

  static void TellPause(bool paused);
  static void TellFocus(bool focused);
  static void TellQuit();
  static void TellContactBegin(GameObject& object, const Contact& contact);
  static void TellContactEnd(GameObject& object, const Contact& contact);
  static void TellTriggerEnter(GameObject& object, Collider& entered);

  // Runs a callback. What it throws is logged, and nothing else happens.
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
  static bool TellDestroyed(Objects objects);  // false when nobody needed it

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
