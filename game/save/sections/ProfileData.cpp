#include "game/save/sections/ProfileData.h"

#include <algorithm>

#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/save/sections/PrefsIO.h"

namespace game {
using engine::Preferences;

RECORD_FIELDS_WITH_BASE(ProfileData, SaveDataBase, PlayerName, FirstTryWins, NameTime)

static constexpr const char *name = PlayerPrefsKeys::PROFILE_NAME,
                            *firstTryWins = PlayerPrefsKeys::PROFILE_FIRST_TRY_WINS;

void ProfileData::Merge(const ProfileData& other) {
  const bool isOlder = PlayerName.empty() || IsOlderThan(other, NameTime, other.NameTime);
  if (isOlder && !other.PlayerName.empty()) {
    PlayerName = other.PlayerName;
    NameTime = other.NameTime;
  }
  FirstTryWins = std::max(FirstTryWins, other.FirstTryWins);
}

void ProfileData::ClearStamps() {
  SaveDataBase::ClearStamps();
  NameTime = 0;
}

std::vector<std::string> ProfileData::PlayerPrefsKeys() const { return {name, firstTryWins}; }
void ProfileData::ImportFromPlayerPrefs() {
  PlayerName = Preferences::GetText(name);
  FirstTryWins = Preferences::GetInt(firstTryWins);
}
void ProfileData::RefreshFromPlayerPrefs() {
  bool changed = PrefsIO::Pull(name, PlayerName);
  if (changed) NameTime = MomentAfter(NameTime);
  changed |= PrefsIO::Pull(firstTryWins, FirstTryWins);
  if (changed) Changed();
}
void ProfileData::WriteToPlayerPrefs() const {
  PrefsIO::SetString(name, PlayerName);
  PrefsIO::SetInt(firstTryWins, FirstTryWins);
}

}  // namespace game
