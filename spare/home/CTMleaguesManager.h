#pragma once
#include <array>
#include <string>
#include <vector>

#include "game/common/Game.h"

namespace game {

// Names, colours and percentages of a ladder of leagues, and a panel that shows the ladder. Does not know the player's
// progress: the panel always shows the player in the lowest league.
class CTMleaguesManager : public Component {
 public:
  static constexpr int LEAGUES_COUNT = 6, MAXIMUM_LEVEL = 50;
  static constexpr int AVATAR_INDICATOR_STEP = 196;  // vertical distance between two leagues on the panel
  static constexpr const char* TOP_PLAYERS_DESCRIPTION_STRING = "TOP {0}% Players";
  static constexpr std::array<const char*, LEAGUES_COUNT> LeaguesNames = {"Bronze",  "Silver", "Gold",
                                                                          "Emerald", "Ruby",   "Diamond"};
  static constexpr std::array<int, LEAGUES_COUNT> TopPlayersPercentages = {90, 80, 75, 50, 25, 10};

  // ---- set in the scene; one entry for each league ----
  std::vector<Color> LeaguesColors;
  std::vector<std::string> LeaguesIcons;  // names of sprites
  Ref<GameObject> LeaguesInfoPanel;
  Ref<Label> PercentageText, InfoXPLevelText;
  std::vector<Ref<GameObject>> LeagueIcons, UnlockBadges, CheckBadges;
  Ref<Transform> HighlightIndicator, InfoAvatarIndicator;

  // Return the last league's value if `index` is too large.
  Color GetLeagueColor(int index) const;
  std::string GetLeagueIcon(int index) const;
  static std::string GetLeagueName(int index, bool withSuffix);  // such as "Gold League"

  void ToggleLeaguesInfoPanel(bool active);
  void UpdateLeaguesInfoPanel();
  void AnimateLeaguesInfoPanel();

 private:
  void ShowPercentage(int league);
  void OnMarkerArrived(int league);
};

}  // namespace game
