#pragma once
#include <vector>

#include "engine/physics/Collider.h"

namespace engine {
class Body;

// All awake bodies and colliders, with the boxes around them. Only this folder uses it.
class Space {
 public:
  struct Item {
    Bounds bounds = {};
    float low = 0;  // heights that it has passed since the last step
    float high = 0;
    bool moved = false;         // by code, since the last step
    std::uint32_t version = 0;  // of its place; 0: not yet known
    Collider* collider;
    RoundCollider* round;  // the same one, when it is round
    const Transform* place;
    const Body* body = nullptr;
  };

  static void Add(Collider& collider);
  static void Remove(Collider& collider);
  static void ShapeChanged(Collider& collider);
  static void Add(Body& body);
  static void Remove(Body& body);

  static const std::vector<Item>& Items();
  static const std::vector<const Item*>& Parts();  // the round ones that belong to a body
  static const std::vector<Body*>& Bodies();
  static void Refresh();  // looks where everything is now
  static void AddFacets(const Item& item, const Bounds& region, std::vector<Facet>& facets);
  static void EndStep();

 private:
  static void Refresh(Item& item);
};

}  // namespace engine
