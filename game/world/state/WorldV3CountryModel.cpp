#include "game/world/state/WorldV3CountryModel.h"

#include <algorithm>
#include <deque>
#include <map>

#include "base/Letters.h"
#include "base/Log.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/Table.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {

namespace {
struct Neighbour {
  std::string country;
  float distance = 0;
  static const base::Record& Fields();
};
RECORD_FIELDS(Neighbour, country, distance)

struct CountryRow {
  std::string code, name;
  std::vector<float> position;
  bool isTiny = false;
  std::vector<Neighbour> near;
  static const base::Record& Fields();
};
RECORD_FIELDS(CountryRow, code, name, position, isTiny, near)

struct ContinentRow {
  std::string id, title;
  std::vector<std::string> countries;
  static const base::Record& Fields();
};
RECORD_FIELDS(ContinentRow, id, title, countries)

struct Tables {
  std::vector<CountryRow> countries;
  std::vector<ContinentRow> continents;
  static const base::Record& Fields();
};
RECORD_FIELDS(Tables, countries, continents)

struct Atlas {
  std::deque<WorldV3CountryModel> countries;
  std::deque<WorldV3ContinentModel> continents;
  std::map<std::string, WorldV3CountryModel*> byCode;
  std::vector<const WorldV3CountryModel*> allCountries;
  std::vector<const WorldV3ContinentModel*> allContinents;

  Atlas() {
    const Tables& tables = ReadTable<Tables>("tables/world/countries.json");
    for (const CountryRow& row : tables.countries) AddCountry(row);
    for (const CountryRow& row : tables.countries) AddNeighbours(row);
    for (const ContinentRow& row : tables.continents) AddContinent(row);
  }

  void AddCountry(const CountryRow& row) {
    if (row.position.size() < 2) return base::LogError("the country {} has no position, and is ignored", row.code);
    WorldV3CountryModel& country = countries.emplace_back();
    country.code = row.code;
    country.name = row.name;
    country.position = {row.position[0], row.position[1]};
    country.isTiny = row.isTiny;
    byCode[base::ToUpper(row.code)] = &country;
    allCountries.push_back(&country);
  }
  void AddNeighbours(const CountryRow& row) {
    const auto country = byCode.find(base::ToUpper(row.code));
    if (country == byCode.end()) return;
    for (const Neighbour& near : row.near) {
      const auto found = byCode.find(base::ToUpper(near.country));
      if (found != byCode.end()) country->second->nearestCountries.push_back({found->second, near.distance});
    }
  }
  void AddContinent(const ContinentRow& row) {
    WorldV3ContinentModel& continent = continents.emplace_back();
    continent.id = row.id;
    continent.title = row.title;
    const auto add = [&](WorldV3CountryModel& country) {
      country.Continent = &continent;
      const base::Vec2 first = continent.countries.empty() ? country.position : continent.countries.front()->position;
      const base::Vec2 place = first + WayOnGlobe(first, country.position);
      continent.bounds.Add({place.x, place.y, 0});
      continent.countries.push_back(&country);
    };
    for (const std::string& code : row.countries) {
      const auto found = byCode.find(base::ToUpper(code));
      if (found == byCode.end()) continue;
      add(*found->second);
      if (!found->second->IsUsaCountry()) continue;
      for (WorldV3CountryModel& state : countries) {
        if (state.IsUsaState()) add(state);
      }
    }
    allContinents.push_back(&continent);
  }
};
const Atlas& All() {
  static const Atlas& atlas = *new Atlas;
  return atlas;
}

std::vector<const WorldV3CountryModel*> ActiveOnes(const std::vector<const WorldV3CountryModel*>& countries) {
  std::vector<const WorldV3CountryModel*> active;
  std::copy_if(countries.begin(), countries.end(), std::back_inserter(active),
               [](const WorldV3CountryModel* country) { return country->IsActive(); });
  return active;
}
}  // namespace

std::string WorldV3CountryModel::Title() const { return LocalizationManager::GetStringOr("COUNTRY_" + code, name); }

std::string LettersOf(const std::string& name) {
  std::string letters;
  for (const std::string& one : base::SplitLetters(name)) {
    const bool isDigit = one >= "0" && one <= "9";
    if (base::IsLetterOrDigit(one) && !isDigit) letters += one;
  }
  return letters;
}

std::string WorldV3CountryModel::GetNameLettersOnly() const { return LettersOf(name); }
std::string WorldV3CountryModel::Flag() const { return "flags/" + base::ToLower(code.substr(0, 2)); }

bool WorldV3CountryModel::IsActive() const {
  const bool inStates = Config<WorldV3Config>().isUsaDividedInStates;
  return IsUsaState() ? inStates : !IsUsaCountry() || !inStates;
}
std::string WorldV3ContinentModel::Title() const {
  return LocalizationManager::Capitals(LocalizationManager::GetStringOr("CONTINENT_" + base::ToUpper(id), title));
}
std::vector<const WorldV3CountryModel*> WorldV3ContinentModel::Countries() const { return ActiveOnes(countries); }

const std::vector<const WorldV3CountryModel*>& WorldV3Atlas::Countries() { return All().allCountries; }
std::vector<const WorldV3CountryModel*> WorldV3Atlas::ActiveCountries() { return ActiveOnes(Countries()); }
const std::vector<const WorldV3ContinentModel*>& WorldV3Atlas::Continents() { return All().allContinents; }
const WorldV3CountryModel* WorldV3Atlas::Find(const std::string& code) {
  const auto found = All().byCode.find(base::ToUpper(code));
  return found != All().byCode.end() ? found->second : nullptr;
}
const WorldV3ContinentModel* WorldV3Atlas::FindContinent(const std::string& id) {
  for (const WorldV3ContinentModel* continent : Continents()) {
    if (continent->id == id) return continent;
  }
  return nullptr;
}

const base::FieldType& FieldTypeOf(const WorldV3CountryRef*) {
  using base::FieldType;
  static const FieldType& text = base::FieldTypeOf(static_cast<const std::string*>(nullptr));
  static const FieldType type{
      .read =
          [](const FieldType&, void* field, base::detail::JsonReader& json) {
            std::string code;
            if (!text.read(text, &code, json)) return false;
            *static_cast<WorldV3CountryRef*>(field) = WorldV3Atlas::Find(code);
            return true;
          },
      .write =
          [](const FieldType&, const void* field, base::detail::JsonWriter& json) {
            const WorldV3CountryModel* const country = *static_cast<const WorldV3CountryRef*>(field);
            const std::string code = country ? country->code : "";
            text.write(text, &code, json);
          },
  };
  return type;
}

}  // namespace game
