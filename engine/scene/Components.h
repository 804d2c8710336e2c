#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {

// The awake components, by class and by callback, so that nobody has to search for them. Only this folder uses it.
class Components {
 public:
  static void Register(Component& component);  // once, when its object gets it
  static const std::string& ClassName(const Component& component);

  static void Add(Component& component);     // it wakes up
  static void Remove(Component& component);  // it falls asleep
  static void ForgetSleepers();              // before their memory is freed

  // As a class or interface, or null. Costs a dynamic_cast only for the first component of each class.
  static void* As(detail::Cast cast, Component& component);
  static detail::Found First(detail::Cast cast);
  static std::vector<detail::Found> All(detail::Cast cast);
  static std::vector<Component*> Awake();

  // Calls everybody who overrides the callback, in order. Who wakes up meanwhile waits for the next run.
  enum class Callback : unsigned char { PhysicsStep = 1, Frame = 2, LateFrame = 4 };
  static void Run(Callback callback);
  static void RunStarts();                                             // of all who are new
  static void NotOverridden(Callback callback, Component& component);  // says the empty callback itself

 private:
  static void Sort(detail::ComponentClass& kind);
  static void Join(Callback callback, Component& component);
};

}  // namespace engine
