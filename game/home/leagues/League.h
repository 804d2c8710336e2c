#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Curve.h"
#include "base/Record.h"
#include "game/home/leagues/ChestRewardData.h"
#include "game/home/leagues/ParallaxUIController.h"

namespace game {

struct RankRange {
  int x = 0, y = 0;  // `y` is excluded
  static const base::Record& Fields();
};

// Rules for climbing in a league, or in a leaderboard without leagues.
struct DynamicLeaderboardSettingsModel {
  // Range of the random number of ranks in a climb, including the old and the new one. With 0, the player loses a rank.
  RankRange scrollRanksMinMax;
  // The last places of a league, which are won one by one: a climb from further below ends at the first of them, and
  // climbs from there have their own range. With 0, all places are alike.
  int lastPlaces = 0;
  RankRange lastRanksMinMax;
  int roundPlaces = 0;  // see LeaderboardClimb::HasNews
  base::Curve scrollCurve{{{0, 0, 0, 2.6f}, {0.7f, 0.94f, 0.5f, 0.5f}, {1, 1}}};
  float placePlayerDuration = 0;  // for DynamicLeaderboardContentView, which no scene places
  float showMultiplierDelay = 0;  // seconds from the start of the climb to the offer of a video; a tap skips the delay
  float showNoThanksDelay = 0;    // seconds from the offer of a video to the other buttons
  int rankStartPosition = 0, rankStartPositionRandomRange = 0;

  int leagueCount = 0;                    // without leagues: number of ranks that share a colour
  std::vector<std::string> leagueColors;  // without leagues: of the groups of ranks, the best first; used in turn
  std::string leagueHighlightColor = "00000000";  // in a league: of the player's row after the climb
  float rankColorSaturationAdd = 0, playerColorSaturationAdd = 0, backgroundColorSaturationAdd = 0;

  int GetRankStartPosition() const;  // in leagues: random for each call
  int RankStartPosition() const { return GetRankStartPosition(); }
  static const base::Record& Fields();
};

// A league of the ladder.
struct League {
  int id = 0;  // for authors of the table; the game uses the order
  std::string leagueName;
  int usersPercentage = 100;         // percentage of players in this league or above
  std::string trophy;                // name of a sprite
  std::string chest = "chest-epic";  // in sprites/moulded/ and sprites/large/; the open chest has "-open" at the end
  std::string primaryColor, secondaryColor, pictureFrameColor;  // light, dark, and for frames and the ribbon
  std::string topColor, bottomColor;                            // of the sky
  std::string slotLightColor, slotDarkColor;                    // on the ladder; empty: primary and secondary colour
  std::string gems, headerBg, leaf;                             // optional sprites
  ChestRewardData chestRewardData;
  DynamicLeaderboardSettingsModel leaderboardSettings;
  ParallaxUIData parallaxData;

  const std::string& SlotLightColor() const { return slotLightColor.empty() ? primaryColor : slotLightColor; }
  const std::string& SlotDarkColor() const { return slotDarkColor.empty() ? secondaryColor : slotDarkColor; }
  std::string ChestPicture(bool isOpen) const;  // the chest on the page with all leagues
  ParallaxUIData Artwork() const;               // `parallaxData`, with `trophy` if its `trophySprite` is empty
  std::string NameInWords() const;              // such as "EMERALD LEAGUE", in the player's language
  static const base::Record& Fields();
};

struct LeagueLadder {
  std::vector<League> leagues;  // from "tables/leagues.json", the lowest first; not empty
  static const LeagueLadder& Get();
  static const base::Record& Fields();
};

}  // namespace game
