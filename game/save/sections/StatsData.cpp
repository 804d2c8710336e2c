#include "game/save/sections/StatsData.h"

#include <algorithm>

#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/save/sections/PrefsIO.h"

namespace game {

RECORD_FIELDS_WITH_BASE(StatsData, SaveDataBase, SessionsCount, FailsCount)

static constexpr PrefsIO::Mirrored<StatsData> numbers[] = {
    {PlayerPrefsKeys::VORTEL_SESSIONS_COUNT, &StatsData::SessionsCount},
    {PlayerPrefsKeys::VORTEL_FAILS_COUNT, &StatsData::FailsCount},
};

void StatsData::Merge(const StatsData& other) {
  if (IsOlderThan(other)) FailsCount = other.FailsCount;
  SessionsCount = std::max(SessionsCount, other.SessionsCount);
}

std::vector<std::string> StatsData::PlayerPrefsKeys() const {
  std::vector<std::string> keys;
  PrefsIO::AddKeys(numbers, keys);
  return keys;
}
void StatsData::ImportFromPlayerPrefs() { PrefsIO::Import(numbers, *this); }
void StatsData::RefreshFromPlayerPrefs() {
  if (PrefsIO::Pull(numbers, *this)) Changed();
}
void StatsData::WriteToPlayerPrefs() const { PrefsIO::Write(numbers, *this); }

}  // namespace game
