#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/parts/namesandphotos/PicturesPool.h"

namespace game {

// A country in the table "tables/players.json".
struct CountryData {
  std::string Name, Code;          // such as "France", "FR"
  std::vector<std::string> Names;  // of its people; empty: no generated player comes from there

  std::string Flag() const;  // name of the sprite
  bool Randomizable() const { return !Names.empty(); }
  static const base::Record& Fields();
};

// How a player is shown to others.
struct PlayerProfile {
  std::string Name;
  const CountryData* Country = nullptr;  // may be null
  std::string Picture;                   // name of a sprite

  std::string Flag() const { return Country ? Country->Flag() : ""; }

  // Raised by Update. An assignment to this profile also replaces its subscribers.
  base::Event<const PlayerProfile&> Updated = {};
  void Update(const std::string& name, const CountryData* country, const std::string& picture);
  void Update(const std::string& name);
};

struct CountriesDataStorage {
  std::vector<CountryData> Countries;
  std::string DefaultFlag = {};  // not used

  // Ignores case. An unknown code gives the United States and a warning. Null only if the table is empty.
  const CountryData* GetCountryData(const std::string& code) const;
  // A country where people have this name, if there is any; otherwise any country with names.
  const CountryData* GetRandomCountryData(const std::string& name = "") const;

  static const base::Record& Fields();
};

// Generates the profiles of simulated players, and reads the player's own profile.
class PlayerProfileGenerator {
 public:
  static std::vector<PlayerProfile> GetRandomProfiles(int count);  // with different names
  static PlayerProfile GetProfile(const std::string& name);        // with a random country and picture
  static PlayerProfile GetProfile(const std::string& name, const std::string& countryCode);
  static PlayerProfile GetOwnProfile();  // the profile that the player has chosen

  // ---- for callers outside this game ----
  static std::string GetRandomSkin();  // name of a sprite
};

}  // namespace game
