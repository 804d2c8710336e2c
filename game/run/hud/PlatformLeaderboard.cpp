#include "game/run/hud/PlatformLeaderboard.h"

#include <algorithm>

#include "base/Log.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/parts/namesandphotos/PlayerProfileData.h"
#include "sdk/identity/SimulatedGoogleSignIn.h"

namespace game {

static OfPlayer<std::int64_t> submitted;

void PlatformLeaderboard::Submit(std::int64_t score) { submitted = std::max<std::int64_t>(submitted, score); }

void PlatformLeaderboard::Show() {
  Submit(PlayerPrefsLong::Get(PlayerPrefsKeys::VORTEL_BEST_SCORE, 0));
  if (!Sheet::Current) return base::LogInfo("This platform has no leaderboards.");
  Sheet::Current->Open(Rows());
}

// Includes the accounts of the simulated sign-in.
std::vector<PlatformLeaderboard::Row> PlatformLeaderboard::Rows() {
  constexpr std::int64_t scores[] = {48'200, 3'150};
  std::vector<Row> rows;
  for (const std::int64_t score : scores) {
    const auto& person = sdk::SimulatedGoogleSignIn::People().at(rows.size());
    rows.push_back({person.name, person.picture, score});
  }
  if (submitted > 0) rows.push_back({PlayerProfileData::Name(), PlayerProfileData::GetPicture(), submitted, true});
  std::ranges::sort(rows, std::greater(), &Row::score);
  return rows;
}

}  // namespace game
