#pragma once
#include <optional>
#include <vector>

#include "game/common/Game.h"

namespace game {
class LeagueLeaderboardView;
class LeaguesManager;
struct League;

// Shows the sprite League::gems of the player's league.
class LeaguesSumUpPanel : public Component {
 public:
  Ref<Picture> gems;
  void SetUp(const League& league);
};

// A league on the ladder. Chests below the player's league are open, and the player's own league is highlighted.
struct LeagueInfoSlot {
  Ref<Rect> area;
  std::optional<Vec3> originalScale;  // set when the slot is first shown
  Ref<Label> leagueName, playersPercentage;
  Ref<Picture> trophy, chest;
  // Each may be null.
  Ref<GameObject> raysGroup;           // for the player's league
  Ref<Rect> highlightBanner;           // moves to the player's league; all slots may share it
  Ref<Picture> RaysTrophy, RaysChest;  // rays and backgrounds use the league's colours
  Ref<Picture> slotLightBg, slotDarkBg;
  Ref<LeaguesSumUpPanel> leaguesSumUpPanel;
};

// Shows the ladder of all leagues, and marks the player's own league.
class LeagueInfoPanel : public Component {
 public:
  // Below the ladder: a hint, or a button that leads back to the game, depending on the configuration.
  Ref<GameObject> infoTabAdapted;
  Ref<Button> infoTabCTA;
  std::vector<LeagueInfoSlot> slots;  // one for each league, the lowest first
  bool explainsPercentages = false;   // true: slots show "TOP 75% Players" instead of "75"
  float selectedScale = 1.1f;         // of the player's league
  // After a promotion, the percentage is enlarged by `percentageScale` for a moment. It changes to the new value
  // afterwards, or before if `percentageComesFirst` is true.
  float percentageScale = 5 / 3.0f;
  bool percentageComesFirst = false;
  // Each may be null.
  Ref<LeagueLeaderboardView> sky;
  Ref<Button> closeButton;
  Ref<Picture> avatar;
  Ref<Label> playersPercentageText;
  Ref<Label> placeText;  // the player's rank in the league; replaces the hint after the first climb there
  Ref<Rect> highlightMask, avatarIndicator;  // behind and on top of the slot of the player's league

  void Show(const LeaguesManager& leagues);
  void ShowRankUp(const LeaguesManager& leagues);  // animates a promotion to the player's league, without buttons

 private:
  void OnCreated() override;
  void ShowAt(const LeaguesManager& leagues, int league, bool hasWaysOut);
  void SetWaysOut(bool shown);
  void StandAt(const LeaguesManager& leagues, int current);
  // `distance`: number of leagues above the player's own.
  void SetUpSlot(LeagueInfoSlot& slot, const League& league, int distance);
  void SetSlotSelected(const LeagueInfoSlot& slot, const League& league);
  void ShowPercentage(const LeaguesManager& leagues, int league);
  void DOTAnimateSequence(const LeaguesManager& leagues, int current);
  Routine Climb(Ref<const LeaguesManager> leagues);
};

}  // namespace game
