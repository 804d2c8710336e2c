#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {

// The awake components by class and by callback, so that lookups need no search. Only this folder uses it.
class Components {
 public:
  static void Register(Component& component);  // call once, when the component is added to its object
  static const std::string& ClassName(const Component& component);

  static void Add(Component& component);     // call when the component wakes up
  static void Remove(Component& component);  // call when the component falls asleep
  // Removes sleeping components from the lists that Run uses; until then, Run only skips them. Call it before the
  // memory of components is freed.
  static void ForgetSleepers();

  // Find the components of one object that are of this class or interface. Use dynamic_cast only once for each class.
  using Parts = std::vector<std::unique_ptr<Component>>;
  static detail::Found FirstOf(const Parts& parts, detail::Cast cast);
  static void AddAllOf(const Parts& parts, detail::Cast cast, std::vector<detail::Found>& all);
  static detail::Found First(detail::Cast cast);
  static std::vector<detail::Found> All(detail::Cast cast);
  static std::vector<Component*> Awake();

  // Calls the callback on all awake components that override it, by scene and then in the order of their creation; for
  // LateFrame, LateOrder comes first. Leaves out components that wake up meanwhile.
  enum class Callback : unsigned char { PhysicsStep = 1, Frame = 2, LateFrame = 4 };
  static void Run(Callback callback);
  static void RunStarts();                                             // calls OnStart of all new components
  static void NotOverridden(Callback callback, Component& component);  // called by the empty base version of a callback

 private:
  static void Sort(detail::ComponentClass& kind);
  static void Join(Callback callback, Component& component);
};

}  // namespace engine
