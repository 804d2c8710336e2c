#pragma once
#include <cmath>
#include <vector>

#include "base/Maths.h"

namespace game {
struct WorldV3CountryModel;

// The outlines of all countries and US states on the map, with rounded corners. `Detail` sets the number of points.
// Neighbouring countries share their border exactly, and so do neighbouring states.
class WorldV3Outlines {
 public:
  static constexpr float UnitsPerDegree = 3;  // at the equator
  // Converts longitude and latitude, such as the `position` of a country, to a point on the map.
  static base::Vec2 OnMap(base::Vec2 longitudeAndLatitude);

  enum class Detail { Far, Near };
  static const WorldV3Outlines& Of(Detail detail);  // the first call for each detail may take 50 ms; thread-safe

  using Ring = std::vector<base::Vec2>;  // counter-clockwise
  struct Box {
    base::Vec2 from = {INFINITY, INFINITY}, to = {-INFINITY, -INFINITY};
    void Add(base::Vec2 point);
    void Add(const Ring& land);
    base::Vec2 Size() const { return to - from; }
    base::Vec2 Middle() const { return (from + to) * 0.5f; }
  };
  struct Outline {
    const WorldV3CountryModel* country = nullptr;
    std::vector<Ring> lands;  // the largest first
    base::Vec2 from, to;      // bounding box
    bool Contains(base::Vec2 point) const;
    // The mainland, which comes first, and land near it. Countries of many islands stay whole, unless their islands lie
    // so far apart that they would be specks.
    std::vector<Ring> MainLands() const;
    Box MainBox() const;  // bounding box of MainLands
  };
  const std::vector<Outline>& All() const { return all_; }
  const Outline* Find(const WorldV3CountryModel& country) const;

 private:
  explicit WorldV3Outlines(Detail detail);
  std::vector<Outline> all_;
};

}  // namespace game
