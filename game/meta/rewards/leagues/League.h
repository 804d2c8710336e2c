#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Curve.h"
#include "base/Record.h"
#include "game/meta/rewards/chests/ChestRewardData.h"
#include "game/meta/rewards/leagues/ParallaxUIController.h"

namespace game {

struct RankRange {
  int x = 0, y = 0;  // y is not reached
  static const base::Record& Fields();
};

// How players climb in a league, or in a leaderboard without leagues.
struct DynamicLeaderboardSettingsModel {
  RankRange scrollRanksMinMax;  // ranks for one won level, his own counted; 0: he falls back by one
  base::Curve scrollCurve{{{0, 0, 0, 2.6f}, {0.7f, 0.94f, 0.5f, 0.5f}, {1, 1}}};
  float placePlayerDuration = 0;  // seconds in which a list makes room for the player
  float showMultiplierDelay = 0;  // seconds from the beginning of the climb to the offer of a video; a tap ends them
  float showNoThanksDelay = 0;    // from there to the ways on
  int rankStartPosition = 0, rankStartPositionRandomRange = 0;

  // Without leagues the rows of so many ranks share a colour.
  int leagueCount = 0;
  std::vector<std::string> leagueColors;          // from the top, and again
  std::string leagueHighlightColor = "00000000";  // of the player's row, when he is up
  float rankColorSaturationAdd = 0, playerColorSaturationAdd = 0, backgroundColorSaturationAdd = 0;

  int GetRankStartPosition() const;  // another one each time
  int RankStartPosition() const { return GetRankStartPosition(); }
  static const base::Record& Fields();
};

// One step of the ladder.
struct League {
  int id = 0;  // for whoever keeps the ladder: the game goes by the order
  std::string leagueName;
  int usersPercentage = 100;         // so many of all players are in it, or above
  std::string trophy;                // a sprite
  std::string chest = "chest-epic";  // in sprites/moulded/ and sprites/large/, where the open one is "chest-epic-open"
  std::string primaryColor, secondaryColor, pictureFrameColor;  // light, dark, and that of its stone
  std::string topColor, bottomColor;                            // of its sky
  std::string slotLightColor, slotDarkColor;                    // on the ladder, when they are others
  std::string gems, headerBg, leaf;                             // sprites for pages that show them
  ChestRewardData chestRewardData;
  DynamicLeaderboardSettingsModel leaderboardSettings;
  ParallaxUIData parallaxData;

  const std::string& SlotLightColor() const { return slotLightColor.empty() ? primaryColor : slotLightColor; }
  const std::string& SlotDarkColor() const { return slotDarkColor.empty() ? secondaryColor : slotDarkColor; }
  std::string ChestPicture(bool isOpen) const;  // on the ladder
  ParallaxUIData Artwork() const;               // with the medal of the league where it has no other
  std::string NameInWords() const;              // "EMERALD LEAGUE" in the player's language
  static const base::Record& Fields();
};

struct LeagueLadder {
  std::vector<League> leagues;  // of "tables/leagues.json", the lowest one first; at least one
  static const LeagueLadder& Get();
  static const base::Record& Fields();
};

}  // namespace game
