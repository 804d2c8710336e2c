#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "base/Maths.h"
#include "game/home/leagues/League.h"
#include "game/parts/namesandphotos/PlayerProfile.h"

namespace game {

// A row of the leaderboard.
struct LeaderboardListItemModel {
  int Rank = 0;
  std::int64_t Score = 0;
  PlayerProfile Profile = {};
  base::Color RankBackgroundColor = {}, NameBackgroundColor = {}, BackgroundColor = {}, BackgroundHighlightColor = {};
  base::Color PictureFrameColor = {};
};

// A climb past generated rivals. Rows count upwards from the player's start: row 0 is the player's place, row 1 the
// place above.
class LeaderboardClimb {
 public:
  const League* league = nullptr;  // null in a leaderboard without leagues
  std::optional<DynamicLeaderboardSettingsModel> settings;
  int startPosition = 1;              // the player's rank before the climb
  int ranks = 1;                      // number of ranks from the old to the new one, including both
  std::int64_t score = 0;             // points of the level
  std::int64_t totalScore = 0;        // total score, including the level
  std::int64_t scoreBelow = 0;        // upper limit for the scores of rivals behind the player
  int spacing = 0;                    // without uneven scores, rivals that are not passed are spacing + 1 points apart
  bool hasUnevenScores = false;       // true: the differences between the rivals' scores vary
  bool staysFirst = false;            // the player was already at the top
  bool promotes = false;              // the climb ends at the top of a league
  bool isFirst = false;               // the player's first climb of all
  std::vector<PlayerProfile> rivals;  // rank R shows the rival with the index R modulo the number of rivals
  PlayerProfile player;

  int Places() const { return ranks - 1; }  // number of gained places
  int EndPosition() const { return startPosition - Places(); }
  bool IsTopNear() const;  // the player is among the last places of the league, but not at the top
  // Returns true if the climb is worth a screen: it is the first one of all, it leads to the next league, the top
  // is near, or the player passes the rival at a round place, such as 150 if the league's `roundPlaces` is 50. Without
  // `roundPlaces`, each climb is worth it.
  bool HasNews() const;
  std::int64_t ScoreOf(int row) const;                  // row 0: totalScore
  LeaderboardListItemModel GetListItem(int row) const;  // for a rival
  LeaderboardListItemModel GetPlayerItem() const;       // before the climb

 private:
  std::int64_t UnevenScoreOf(int row) const;
  void Colour(LeaderboardListItemModel& item) const;
};

}  // namespace game
