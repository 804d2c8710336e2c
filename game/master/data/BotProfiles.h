#pragma once
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

// The made-up players of the second mode, from "tables/bots.json".
class BotProfiles {
 public:
  struct Profile {
    std::string Username;
    std::string Picture;       // a sprite
    std::string Country;       // its code
    std::string Flag() const;  // a sprite; none for an unknown country
    static const base::Record& Fields();
  };
  static BotProfiles& Instance();

  std::vector<Profile> Profiles;
  const Profile& GetRandomProfile() const;
  const Profile* GetProfile(const std::string& name) const;  // null when there is none
  void FillWithRandomPlayers(int count);                     // in place of those of the table

  static const base::Record& Fields();
};

}  // namespace game
