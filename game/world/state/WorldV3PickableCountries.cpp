#include "game/world/state/WorldV3PickableCountries.h"

#include <algorithm>
#include <map>
#include <queue>
#include <set>

namespace game {

namespace {
constexpr std::size_t most = 10, enough = 3;

struct Waiting {
  float distance;
  int number;  // breaks ties: the first one wins
  const WorldV3CountryModel* country;
  bool operator>(const Waiting& other) const {
    return distance != other.distance ? distance > other.distance : number > other.number;
  }
};
}  // namespace

WorldV3Countries GetPickableCountries(const WorldV3CountryModel& start,
                                      const std::function<bool(const WorldV3CountryModel&)>& isPickable) {
  std::multimap<float, const WorldV3CountryModel*> neighbours;  // the key is the distance
  for (const WorldV3NearestCountryModel& near : start.NearestCountries()) {
    if (isPickable(*near.countryModel)) neighbours.emplace(near.distance, near.countryModel);
  }
  WorldV3Countries found;
  for (const auto& [distance, country] : neighbours) {
    const bool isNew = std::ranges::find(found, country) == found.end();
    if (isNew && found.size() < most) found.push_back(country);
  }
  if (found.size() >= enough) return found;

  found.clear();
  std::priority_queue<Waiting, std::vector<Waiting>, std::greater<>> next;
  std::set<const WorldV3CountryModel*> visited;  // never dereferenced
  int number = 0;
  next.push({0, number++, &start});
  while (!next.empty() && found.size() < most) {
    const WorldV3CountryModel* const country = next.top().country;
    next.pop();
    if (!visited.insert(country).second) continue;
    if (isPickable(*country)) found.push_back(country);
    for (const WorldV3NearestCountryModel& near : country->NearestCountries()) {
      if (!visited.contains(near.countryModel)) next.push({near.distance, number++, near.countryModel});
    }
  }
  return found;
}

WorldV3Countries GetPickableCountries(const WorldV3PlayerModel& player,
                                      const std::function<bool(const WorldV3CountryModel&)>& isPickable) {
  for (auto last = player.countries.rbegin(); last != player.countries.rend(); ++last) {
    const WorldV3Countries found = GetPickableCountries(**last, isPickable);
    if (!found.empty()) return found;
  }
  return {};
}

}  // namespace game
