#pragma once
#include <ranges>
#include <string>
#include <vector>

#include "base/Maths.h"
#include "base/Record.h"
#include "game/world/state/IContinent.h"

namespace game {
struct WorldV3ContinentModel;
struct WorldV3CountryModel;

struct WorldV3NearestCountryModel {
  const WorldV3CountryModel* countryModel = nullptr;
  float distance = 0;
};

// A country of the world map, or a US state. Lives as long as the program.
struct WorldV3CountryModel {
  std::string code, name;  // such as "FR", or "US-CA"
  base::Vec2 position;     // longitude and latitude
  bool isTiny = false;     // hardly visible on the map
  // The nearest country comes first. Includes inactive countries. `distance` only serves to order countries: it puts
  // tiny ones behind all others, unless this country is tiny, too.
  std::vector<WorldV3NearestCountryModel> nearestCountries;
  const WorldV3ContinentModel* Continent = nullptr;

  bool IsUsaState() const { return code.starts_with("US-"); }
  bool IsUsaCountry() const { return code == "US"; }
  std::string Title() const;               // in the player's language
  std::string GetNameLettersOnly() const;  // such as "NewYork"
  std::string Flag() const;                // name of the sprite; states use the flag of the USA
  bool IsActive() const;                   // false for the USA or for its states: the map has only one of them
  auto NearestCountries() const {          // only active countries
    return nearestCountries | std::views::filter([](const auto& near) { return near.countryModel->IsActive(); });
  }
};

std::string LettersOf(const std::string& name);

// Countries that open together.
struct WorldV3ContinentModel : IContinent {
  std::string id, title;
  std::vector<const WorldV3CountryModel*> countries;
  engine::Bounds bounds;  // around the positions of all its countries; may cross the date line, see IContinent

  engine::Bounds Bounds() const override { return bounds; }
  std::vector<const WorldV3CountryModel*> Countries() const;  // only active countries
  std::string Title() const;                                  // in the player's language, in capitals
};

// All countries and continents, from assets/tables/world/countries.json; their shapes are in outlines.json.
class WorldV3Atlas {
 public:
  static const std::vector<const WorldV3CountryModel*>& Countries();
  static std::vector<const WorldV3CountryModel*> ActiveCountries();
  static const std::vector<const WorldV3ContinentModel*>& Continents();
  static const WorldV3CountryModel* Find(const std::string& code);  // ignores case; null if there is none
  static const WorldV3ContinentModel* FindContinent(const std::string& id);
};

// A country in a record, stored by its code. Null if the country does not exist any more.
struct WorldV3CountryRef {
  const WorldV3CountryModel* model = nullptr;
  WorldV3CountryRef() = default;
  WorldV3CountryRef(const WorldV3CountryModel* country) : model(country) {}
  operator const WorldV3CountryModel*() const { return model; }
  const WorldV3CountryModel* operator->() const { return model; }
};
const base::FieldType& FieldTypeOf(const WorldV3CountryRef*);

}  // namespace game
