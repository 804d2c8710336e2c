#include "game/home/leagues/League.h"

#include "base/Random.h"
#include "game/common/config/LeagueConfigs.h"
#include "game/common/helpers/Table.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {
RECORD_FIELDS(RankRange, x, y)
RECORD_FIELDS(DynamicLeaderboardSettingsModel, scrollRanksMinMax, lastPlaces, lastRanksMinMax, roundPlaces, scrollCurve,
              placePlayerDuration, showMultiplierDelay, showNoThanksDelay, rankStartPosition,
              rankStartPositionRandomRange, leagueCount, leagueColors, leagueHighlightColor, rankColorSaturationAdd,
              playerColorSaturationAdd, backgroundColorSaturationAdd)
RECORD_FIELDS(ChestRewardData, rewardAmount, rewardSkinType, chest2dClosed, chest2dOpen, chest3d, bgColor,
              fxTrailsColor, fxTrailsOverColor)
RECORD_FIELDS(League, id, leagueName, usersPercentage, trophy, chest, primaryColor, secondaryColor, pictureFrameColor,
              topColor, bottomColor, slotLightColor, slotDarkColor, gems, headerBg, leaf, chestRewardData,
              leaderboardSettings, parallaxData)
RECORD_FIELDS(LeagueLadder, leagues)

int DynamicLeaderboardSettingsModel::GetRankStartPosition() const {
  if (!LeaguesManager::featureActivated()) return Config<WorldLeaderboardConfig>().StartingRank;
  const int spread = rankStartPositionRandomRange;
  return base::Random::Shared().Between(rankStartPosition - spread, rankStartPosition + spread);
}

std::string League::ChestPicture(bool isOpen) const {
  const std::string& own = isOpen ? chestRewardData.chest2dOpen : chestRewardData.chest2dClosed;
  return own.empty() ? "sprites/moulded/" + chest + (isOpen ? "-open" : "") : own;
}

ParallaxUIData League::Artwork() const {
  ParallaxUIData artwork = parallaxData;
  if (artwork.trophySprite.empty()) artwork.trophySprite = trophy;
  return artwork;
}

std::string League::NameInWords() const {
  const std::string key = "LEAGUE_" + LocalizationManager::Capitals(leagueName);
  const std::string name = LocalizationManager::GetStringOr(key, leagueName);
  return LocalizationManager::Capitals(LocalizationManager::GetString("LEAGUE_NAME", name));
}

const LeagueLadder& LeagueLadder::Get() {
  static const LeagueLadder& ladder = []() -> const LeagueLadder& {
    LeagueLadder& read = ReadTable<LeagueLadder>("tables/leagues.json");
    if (read.leagues.empty()) read.leagues.emplace_back();
    return read;
  }();
  return ladder;
}

}  // namespace game
