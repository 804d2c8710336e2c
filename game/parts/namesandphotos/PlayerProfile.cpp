/*
 * Builds profiles of simulated players and of the player from a table that is read once, at its
 * first use. Table loads the countries, pictures and names, and the generator combines a name with
 * a country and a picture from it. Profiles point to the countries in this table instead of
 * copying them. PlayerProfile::Update changes a profile and tells its subscribers.
 */
#include "game/parts/namesandphotos/PlayerProfile.h"

#include <algorithm>
#include <set>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Collections.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/namesandphotos/PlayerProfileData.h"
#include "game/parts/namesandphotos/PseudoPool.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {
RECORD_FIELDS(CountryData, Name, Code, Names)
RECORD_FIELDS(CountriesDataStorage, Countries, DefaultFlag)

namespace {
struct Players {
  CountriesDataStorage countries;
  PicturesPool Pictures, Skins;
  PseudoPool names;  // names of all countries
  static const base::Record& Fields();
};
// The countries are missing from this list because they are read from the same text by a second
// call of FromJson.
RECORD_FIELDS(Players, Pictures, Skins)

Players& Table() {
  static Players& players = []() -> Players& {
    // Never deleted, so the country pointers in profiles stay valid until the program ends.
    Players& read = *new Players;
    try {
      const std::string json = engine::Files::ReadAsset("tables/players.json");
      base::FromJson(json, read);
      base::FromJson(json, read.countries);
    } catch (const std::exception& error) {
      base::LogError("{}", error.what());
    }
    // The set merges a name that several countries share into one entry. Otherwise a draw without
    // duplicates could return it twice.
    std::set<std::string> names;
    for (const CountryData& there : read.countries.Countries) names.insert(there.Names.begin(), there.Names.end());
    read.names = {.name = "players", ._strings = {names.begin(), names.end()}};
    return read;
  }();
  return players;
}

std::string InSmallLetters(std::string text) {
  for (char& letter : text) letter = letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 'a' - 'A') : letter;
  return text;
}
}  // namespace

std::string CountryData::Flag() const { return "flags/" + InSmallLetters(Code); }

void PlayerProfile::Update(const std::string& name, const CountryData* country, const std::string& picture) {
  Country = country;
  Picture = picture;
  // Raises the event last, and once, so that subscribers see the new country and picture together
  // with the name.
  Update(name);
}
void PlayerProfile::Update(const std::string& name) {
  Name = name;
  Updated.Raise(*this);
}

const CountryData* CountriesDataStorage::GetCountryData(const std::string& code) const {
  const auto find = [this](const std::string& wanted) {
    const auto isIt = [&](const CountryData& country) {
      return InSmallLetters(country.Code) == InSmallLetters(wanted);
    };
    const auto found = std::ranges::find_if(Countries, isIt);
    return found == Countries.end() ? nullptr : &*found;
  };
  if (const CountryData* country = code.empty() ? nullptr : find(code)) return country;
  base::LogWarning("Failed to find Country Data with code: {}", code);
  const CountryData* home = find("US");
  // Without "US" in the table, the first country stands in. The result points into Countries, so
  // it is valid only while that vector is unchanged.
  return home || Countries.empty() ? home : &Countries.front();
}

const CountryData* CountriesDataStorage::GetRandomCountryData(const std::string& name) const {
  std::vector<const CountryData*> fitting, all;
  for (const CountryData& country : Countries) {
    if (country.Randomizable()) all.push_back(&country);
    if (std::ranges::find(country.Names, name) != country.Names.end()) fitting.push_back(&country);
  }
  // If "Anna" is listed in two countries, the draw is between these two. If no country lists the
  // name, it is among all countries that have names.
  if (fitting.empty()) fitting = all;
  if (!fitting.empty()) return GetRandom(fitting);
  base::LogWarning("Countries Data Storage is empty or there are no randomizable countries!");
  return nullptr;
}

std::vector<PlayerProfile> PlayerProfileGenerator::GetRandomProfiles(int count) {
  // Each group starts with all pictures available. Single calls of GetProfile between groups add
  // to the same picks.
  Table().Pictures.ClearPick();
  std::vector<PlayerProfile> profiles;
  for (const std::string& name : RandomizePseudo::GetRandomPseudos(&Table().names, count, false)) {
    profiles.push_back(GetProfile(name));
  }
  return profiles;
}

PlayerProfile PlayerProfileGenerator::GetProfile(const std::string& name) {
  return {name, Table().countries.GetRandomCountryData(name), Table().Pictures.GetRandomPicture()};
}
PlayerProfile PlayerProfileGenerator::GetProfile(const std::string& name, const std::string& countryCode) {
  // The anonymous picture is not drawn, so this overload leaves the picks as they are.
  return {name, Table().countries.GetCountryData(countryCode), Table().Pictures.GetAnonymPicture()};
}

PlayerProfile PlayerProfileGenerator::GetOwnProfile() {
  const std::string country = engine::Preferences::GetText(PlayerPrefsKeys::VORTEL_LEADERBOARD_COUNTRY, "US");
  PlayerProfile own = GetProfile(LocalizationManager::GetString("YOU"), country);
  // If this is disabled, the profile keeps the translated "YOU" and the anonymous picture,
  // whatever the player has stored.
  if (!Config<VTL_PlayerProfileStats>().enabled) return own;
  own.Name = PlayerProfileData::Name();
  if (const std::string picture = PlayerProfileData::GetPicture(); !picture.empty()) own.Picture = picture;
  return own;
}

// Reads the list directly instead of calling GetRandomPicture, so no pick is recorded for skins.
std::string PlayerProfileGenerator::GetRandomSkin() { return GetRandomValue(Table().Skins._pictures); }

}  // namespace game
