#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/physics/Bounds.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/Game.h"

// Functions that search for objects and components below an object. Parents come before their children, and the search
// goes depth first. While a scene or template is being built, all its objects are inactive: pass true for
// `includeInactive` to find them.
namespace game {

// ---- objects below an object ----

// Returns the bounds of all meshes and trails in world coordinates, without particles. Empty if there are none.
std::optional<Bounds> CalculateBounds(const GameObject& object);
void SetLayerRecursive(GameObject& object, Layer layer);
void SetLayerAndTagRecursive(GameObject& object, Layer layer, const std::string& tag);

// A sequence of objects that is searched anew for each loop. Leaves out objects that were destroyed during the loop.
class ObjectSequence {
 public:
  using Snapshot = std::vector<Ref<GameObject>>;
  ObjectSequence(std::function<Snapshot()> take) : take_(std::move(take)) {}
  ObjectSequence(Snapshot objects) : take_([objects] { return objects; }) {}
  // The test is called only when the loop reaches the object.
  ObjectSequence Where(std::function<bool(const GameObject&)> test) const;

  class Iterator {
   public:
    using value_type = Ref<GameObject>;  // a list that is made from the sequence has elements of this type
    using difference_type = std::ptrdiff_t;
    friend GameObject& iter_move(const Iterator& place) { return *place; }  // objects never move
    GameObject& operator*() const { return *objects_[next_]; }
    Iterator& operator++();
    void operator++(int) { ++*this; }
    bool operator==(std::default_sentinel_t) const { return next_ == objects_.size(); }

   private:
    friend class ObjectSequence;
    void SkipOthers();
    Snapshot objects_;
    std::vector<std::function<bool(const GameObject&)>> tests_;
    std::size_t next_ = 0;
  };
  Iterator begin() const;
  std::default_sentinel_t end() const { return {}; }

 private:
  std::function<Snapshot()> take_;
  std::vector<std::function<bool(const GameObject&)>> tests_;
};

ObjectSequence GetAllChildren(GameObject& object, bool includeInactive = false, bool includeSelf = false);

template <class T>
ObjectSequence GetGameObjectsWithComponent(const ObjectSequence& objects) {
  return objects.Where([](const GameObject& object) { return static_cast<bool>(object.Get<T>()); });
}

// ---- components below an object ----

template <class T>
std::vector<Ref<T>> GetAllChildrenWithComponent(GameObject& object, bool includeInactive = false,
                                                bool includeSelf = false) {
  std::vector<Ref<T>> all = object.FindAllBelow<T>();
  std::erase_if(all, [&](const Ref<T>& found) {
    const GameObject& carrier = dynamic_cast<const Component&>(*found).Object();
    return (!includeSelf && &carrier == &object) || (!includeInactive && !carrier.IsActiveInScene());
  });
  return all;
}
template <class T>
std::vector<Ref<T>> GetComponentsInChildrenRecursive(GameObject& parent, bool includeInactive = false) {
  return GetAllChildrenWithComponent<T>(parent, includeInactive, true);
}
template <class T>
void AddComponentsInChildren(std::vector<Ref<T>>& list, const Transform& place, bool includeInactive = false) {
  const std::vector<Ref<T>> all = GetComponentsInChildrenRecursive<T>(place.Object(), includeInactive);
  list.insert(list.end(), all.begin(), all.end());
}
template <class T>
Ref<T> GetComponentInChildrenRecursive(GameObject& parent, bool includeInactive = false) {
  const std::vector<Ref<T>> all = GetComponentsInChildrenRecursive<T>(parent, includeInactive);
  return all.empty() ? nullptr : all.front();
}

// Returns the component of the first child with the tag. Returns null if this child has none, even if a later child has
// one.
template <class T>
Ref<T> FindComponentInChildWithTag(const GameObject& parent, const std::string& tag) {
  for (const Transform* child : parent.Place().Children()) {
    if (child->Object().Tag() == tag) return child->Object().Get<T>();
  }
  return nullptr;
}
// Returns one entry for each child with the tag. The entry is null if the child has no such component.
template <class T>
std::vector<Ref<T>> FindComponentsInChildrenWithTag(const GameObject& parent, const std::string& tag,
                                                    bool recursive = false) {
  std::vector<Ref<T>> all;
  for (const Transform* child : parent.Place().Children()) {
    if (child->Object().Tag() == tag) all.push_back(child->Object().Get<T>());
    if (!recursive) continue;
    const std::vector<Ref<T>> below = FindComponentsInChildrenWithTag<T>(child->Object(), tag, true);
    all.insert(all.end(), below.begin(), below.end());
  }
  return all;
}

}  // namespace game
