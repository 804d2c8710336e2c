#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/kits/PicturesPool.h"

namespace game {

// A country of the table "tables/players.json".
struct CountryData {
  std::string Name, Code;          // "France", "FR"
  std::vector<std::string> Names;  // of people there; without any, no made-up player comes from it

  std::string Flag() const;  // its sprite
  bool Randomizable() const { return !Names.empty(); }
  static const base::Record& Fields();
};

// How a player looks to others.
struct PlayerProfile {
  std::string Name;
  const CountryData* Country = nullptr;  // may be none
  std::string Picture;                   // a sprite

  std::string Flag() const { return Country ? Country->Flag() : ""; }

  // For whoever shows it for longer. An assignment loses them: change it by Update.
  base::Event<const PlayerProfile&> Updated = {};
  void Update(const std::string& name, const CountryData* country, const std::string& picture);
  void Update(const std::string& name);
};

struct CountriesDataStorage {
  std::vector<CountryData> Countries;
  std::string DefaultFlag = {};  // a sprite

  // By its code, in capitals or not. An unknown one gives the United States, with a warning; null only when the table
  // is empty.
  const CountryData* GetCountryData(const std::string& code) const;
  // One where people have this name, if there is any; else any other that made-up players come from.
  const CountryData* GetRandomCountryData(const std::string& name = "") const;

  static const base::Record& Fields();
};

// Makes up the players that rivals, leaderboards and cards show.
class PlayerProfileGenerator {
 public:
  static std::vector<PlayerProfile> GetRandomProfiles(int count);  // all different
  static PlayerProfile GetProfile(const std::string& name);        // from somewhere, with some face
  static PlayerProfile GetProfile(const std::string& name, const std::string& countryCode);
  static PlayerProfile GetOwnProfile();  // the player himself, as he wants to be seen
  static std::string GetRandomSkin();    // a sprite
};

}  // namespace game
