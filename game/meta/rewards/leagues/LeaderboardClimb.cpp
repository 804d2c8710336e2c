/*
 * Works out the rows of a climb: the score at a row and the rival who stands there. Nothing is
 * stored between calls, so a row keeps its answer while the climb's fields stay the same.
 */
#include "game/meta/rewards/leagues/LeaderboardClimb.h"

#include <algorithm>
#include <cmath>

#include "game/config/Config.h"
#include "game/config/MetaConfigs.h"

namespace game {

// Who is passed lies evenly between the old total and the new one.
std::int64_t LeaderboardClimb::ScoreOf(int row) const {
  const std::int64_t step = spacing + 1;
  std::int64_t points = scoreBelow + row * step;
  if (row > 0 && row < Places()) {
    // With 5 ranks, score 100 and totalScore 1000, row 1 gets 925. This branch needs Places() of
    // at least 2, so the division never meets zero.
    points = totalScore - score + std::llrint(static_cast<double>(row) * static_cast<double>(score) / Places());
  } else if (row > 0) {
    points = totalScore + (row - Places()) * step;
  }
  return std::max<std::int64_t>(points, 0);
}

// In letters, not bytes.
static std::string Cut(const std::string& name, int letters) {
  std::size_t end = 0;
  for (; end < name.size(); ++end) {
    // Bytes of the form 10xxxxxx continue a UTF-8 letter, so the cut never splits one.
    const bool begins = (static_cast<unsigned char>(name[end]) & 0xC0) != 0x80;
    if (begins && letters-- == 0) break;
  }
  return name.substr(0, end);
}

LeaderboardListItemModel LeaderboardClimb::GetListItem(int row) const {
  LeaderboardListItemModel item{.Rank = startPosition - row, .Score = ScoreOf(row)};
  if (rivals.empty()) return item;
  // Rows above the first place have ranks of zero or less, hence the absolute value before the
  // modulo.
  item.Profile = rivals[static_cast<std::size_t>(std::abs(item.Rank)) % rivals.size()];
  item.Profile.Name = Cut(item.Profile.Name, Config<KWZLeagueConfig>().MaxNameCharacters);
  return item;
}

LeaderboardListItemModel LeaderboardClimb::GetPlayerItem() const {
  return {.Rank = startPosition, .Score = totalScore - score, .Profile = player};
}

}  // namespace game
