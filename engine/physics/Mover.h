#pragma once
#include <optional>
#include <vector>

#include "engine/physics/Movement.h"
#include "engine/physics/Shapes.h"
#include "engine/physics/Space.h"

namespace engine {

// Moves one body through one step. First repeats the moves that code has made since the last step, of the body and of
// the colliders around it, so that the body meets everything on the way. Then moves the body by its own speed. A body
// without a round collider meets nothing. Lives as long as the game and reuses its lists, so that steps do not
// allocate.
class Mover {
 public:
  Mover();
  void Move(Body& body);

 private:
  struct Part {  // a collider of the body
    RoundCollider* collider;
    Capsule shape;  // relative to the body's position
  };
  struct Neighbour {
    Collider* collider;
    std::optional<Movement> movement;  // null if it has not moved
    std::size_t begin = 0;             // in `facets_`
    std::size_t end = 0;
  };
  struct Meeting {
    const Part* part = nullptr;
    const Neighbour* neighbour = nullptr;
    const Facet* facet = nullptr;
    Gap gap;
  };

  void FindParts(base::Vec3 position);
  void FindNeighbours(const Bounds& region);  // finds the colliders that may reach into `region` in this step
  void PlaceNeighbours(const Bounds& region, float share);
  Bounds RegionAround(base::Vec3 from, base::Vec3 to, float reach) const;

  void Follow(base::Vec3 placed);
  void Fly();
  void Land(base::Vec3 way, Meeting first);
  void Touch(const Meeting& meeting);
  bool PushOut(base::Vec3 way, float share);  // `share`: how much of the moves of code was just repeated, 0 to 1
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
