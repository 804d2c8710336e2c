#pragma once
#include <optional>
#include <vector>

#include "engine/physics/Movement.h"
#include "engine/physics/Shapes.h"
#include "engine/physics/Space.h"

namespace engine {

// Takes one body through one step: first along the way on which code has moved it or what is around it, then by its own
// speed. Lives as long as the game and keeps its lists, so that steps do not allocate.
class Mover {
 public:
  Mover();
  void Move(Body& body);  // only when it has round colliders

 private:
  struct Part {  // of the body
    RoundCollider* collider;
    Capsule shape;  // as seen from the body's position
  };
  struct Neighbour {
    Collider* collider;
    std::optional<Movement> movement;  // when it has moved
    std::size_t begin = 0;             // of its facets
    std::size_t end = 0;
  };
  struct Meeting {
    const Part* part = nullptr;
    const Neighbour* neighbour = nullptr;
    const Facet* facet = nullptr;
    Gap gap;
  };

  void FindParts(base::Vec3 position);
  void FindNeighbours(const Bounds& region);  // whatever reaches into it on its way
  void PlaceNeighbours(const Bounds& region, float share);
  Bounds RegionAround(base::Vec3 from, base::Vec3 to, float reach) const;

  void Follow(base::Vec3 placed);
  void Fly();
  void Land(base::Vec3 way, Meeting first);
  void Touch(const Meeting& meeting);
  bool PushOut(base::Vec3 way, float share);  // whatever moves has just gone this share of its way
  base::Vec3 PushOf(const Meeting& meeting) const;
  void StopAgainst(base::Vec3 normal);
  void EnterTriggers(base::Vec3 way);
  template <class Call>
  void EachSolid(Call call);

  Body* body_ = nullptr;
  base::Vec3 position_;
  std::vector<Part> parts_;
  std::vector<Neighbour> neighbours_;
  std::vector<Facet> facets_;
};

}  // namespace engine
