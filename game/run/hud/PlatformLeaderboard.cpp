#include "game/run/hud/PlatformLeaderboard.h"

#include <algorithm>

#include "base/Log.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/parts/profiles/PlayerProfileData.h"
#include "sdk/identity/SimulatedGoogleSignIn.h"

namespace game {

void PlatformLeaderboard::Show() {
  if (!Sheet::Current) return base::LogInfo("This platform has no leaderboards.");
  Sheet::Current->Open(Rows());
}

// Includes the accounts of the simulated sign-in.
std::vector<PlatformLeaderboard::Row> PlatformLeaderboard::Rows() {
  constexpr std::int64_t scores[] = {48'200, 3'150};
  std::vector<Row> rows{{PlayerProfileData::Name(), PlayerProfileData::GetPicture(),
                         PlayerPrefsLong::Get(PlayerPrefsKeys::VORTEL_BEST_SCORE, 0), true}};
  for (const std::int64_t score : scores) {
    const auto& person = SimulatedGoogleSignIn::People().at(rows.size() - 1);
    rows.push_back({person.name, person.picture, score});
  }
  std::ranges::sort(rows, std::greater(), &Row::score);
  return rows;
}

}  // namespace game
