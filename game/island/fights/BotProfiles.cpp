#include "game/island/fights/BotProfiles.h"

#include <algorithm>

#include "game/common/Game.h"
#include "game/common/helpers/Collections.h"
#include "game/common/helpers/Table.h"
#include "game/parts/namesandphotos/PlayerProfile.h"

namespace game {

RECORD_FIELDS(BotProfiles::Profile, Username, Picture, Country)
RECORD_FIELDS(BotProfiles, Profiles)

BotProfiles& BotProfiles::Instance() {
  static BotProfiles& all = []() -> BotProfiles& {
    BotProfiles& table = ReadTable<BotProfiles>("tables/island/bots.json");
    for (Profile& profile : table.Profiles) profile.Picture = "avatars/" + profile.Picture;
    return table;
  }();
  return all;
}

std::string BotProfiles::Profile::Flag() const { return Country.empty() ? "" : CountryData{"", Country, {}}.Flag(); }

const BotProfiles::Profile& BotProfiles::GetRandomProfile() const {
  static const Profile somebody{"Robin", "avatars/fox", "US"};
  if (Profiles.empty()) return somebody;
  return GetRandom(Profiles);
}

const BotProfiles::Profile* BotProfiles::GetProfile(const std::string& name) const {
  const auto found = std::ranges::find(Profiles, name, &Profile::Username);
  return found == Profiles.end() ? nullptr : &*found;
}

void BotProfiles::FillWithRandomPlayers(int count) {
  Profiles.clear();
  for (const PlayerProfile& player : PlayerProfileGenerator::GetRandomProfiles(count)) {
    Profiles.push_back({player.Name, player.Picture, player.Country ? player.Country->Code : ""});
  }
}

}  // namespace game
