#pragma once
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

// The simulated rivals of the second mode, from "tables/island/bots.json".
class BotProfiles {
 public:
  struct Profile {
    std::string Username;
    std::string Picture;       // name of a sprite
    std::string Country;       // country code
    std::string Flag() const;  // name of a sprite; empty if `Country` is empty
    static const base::Record& Fields();
  };
  static BotProfiles& Instance();

  std::vector<Profile> Profiles;
  const Profile& GetRandomProfile() const;
  const Profile* GetProfile(const std::string& name) const;  // null if there is none

  static const base::Record& Fields();

  // ---- for callers outside this game ----
  void FillWithRandomPlayers(int count);  // replaces the players from the table
};

}  // namespace game
