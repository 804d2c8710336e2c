#pragma once
#include <vector>

#include "engine/physics/Collider.h"

namespace engine {
class Body;

// All awake bodies and colliders with their bounding boxes. Only this folder uses it.
class Space {
 public:
  struct Item {
    Bounds bounds = {};
    // The lowest and the highest Y of `bounds` since the previous step began. Only valid if `moved` is set.
    float low = 0;
    float high = 0;
    bool moved = false;         // moved since the previous step began, by code or by physics
    std::uint32_t version = 0;  // Transform::Version at the last update; 0 before the first one
    Collider* collider;
    RoundCollider* round;  // `collider` if it is round, else null
    const Transform* place;
    const Body* body = nullptr;
  };

  static void Add(Collider& collider);
  static void Remove(Collider& collider);
  static void ShapeChanged(Collider& collider);
  static void Add(Body& body);
  static void Remove(Body& body);

  static const std::vector<Item>& Items();
  static const std::vector<const Item*>& Parts();  // the round colliders that belong to a body
  static const std::vector<Body*>& Bodies();
  static void Refresh();  // updates all items to their present places
  static void AddFacets(const Item& item, const Bounds& region, std::vector<Facet>& facets);
  static void EndStep();

 private:
  static void Refresh(Item& item);
};

}  // namespace engine
