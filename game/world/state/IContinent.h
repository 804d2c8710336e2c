#pragma once
#include "base/Maths.h"
#include "engine/physics/Bounds.h"

namespace game {

// Returns the way in degrees. It crosses the date line if that is shorter.
base::Vec2 WayOnGlobe(base::Vec2 from, base::Vec2 to);

// A region of the world. Rivals get their first countries in different regions. X is the longitude, which may continue
// beyond the date line, Y the latitude.
class IContinent {
 public:
  virtual ~IContinent() = default;
  virtual engine::Bounds Bounds() const = 0;

  base::Vec2 Middle() const;
  base::Vec2 Nearest(base::Vec2 place) const;  // nearest point in the box
  bool Contains(base::Vec2 place) const;
};

}  // namespace game
