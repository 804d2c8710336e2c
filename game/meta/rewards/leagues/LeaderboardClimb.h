#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "base/Maths.h"
#include "game/meta/rewards/leagues/League.h"
#include "game/meta/saga/profiles/PlayerProfile.h"

namespace game {

// A row of the leaderboard.
struct LeaderboardListItemModel {
  int Rank = 0;
  std::int64_t Score = 0;
  PlayerProfile Profile = {};
  base::Color RankBackgroundColor = {}, NameBackgroundColor = {}, BackgroundColor = {}, BackgroundHighlightColor = {};
  base::Color PictureFrameColor = {};
};

// A climb past generated rivals. Rows count upwards from the player's start: 0 is his place, 1 the next one above.
class LeaderboardClimb {
 public:
  const League* league = nullptr;  // null in a leaderboard without leagues
  std::optional<DynamicLeaderboardSettingsModel> settings;
  int startPosition = 1;              // his rank before
  int ranks = 1;                      // so many count from his rank to the new one, both included
  std::int64_t score = 0;             // of the level
  std::int64_t totalScore = 0;        // with it
  std::int64_t scoreBelow = 0;        // from here down count those who are behind him already
  int spacing = 0;                    // between rivals whom he does not pass
  bool hasUnevenScores = false;       // the rivals' scores lie at uneven distances, else at equal ones
  bool staysFirst = false;            // he was at the very top already
  bool promotes = false;              // it ends at the top of a league
  std::vector<PlayerProfile> rivals;  // the same rank always shows the same one
  PlayerProfile player;

  int Places() const { return ranks - 1; }  // number of gained places
  int EndPosition() const { return startPosition - Places(); }
  std::int64_t ScoreOf(int row) const;                  // row 0 is the player's current score
  LeaderboardListItemModel GetListItem(int row) const;  // for a rival
  LeaderboardListItemModel GetPlayerItem() const;       // before the climb

 private:
  std::int64_t UnevenScoreOf(int row) const;
  void Colour(LeaderboardListItemModel& item) const;
};

}  // namespace game
