#pragma once
#include <optional>
#include <vector>

#include "game/Game.h"

namespace game {
class LeagueLeaderboardView;
class LeaguesManager;
struct League;

// The stones of a league, for whoever shows more of the player's own.
class LeaguesSumUpPanel : public Component {
 public:
  Ref<Picture> gems;
  void SetUp(const League& league);
};

// A league on the ladder. Behind the player its chest is open; his own stands out.
struct LeagueInfoSlot {
  Ref<Rect> area;
  std::optional<Vec3> originalScale;  // as it was placed; known once it is shown
  Ref<Label> leagueName, playersPercentage;
  Ref<Picture> trophy, chest;
  // These may be missing.
  Ref<GameObject> raysGroup;           // of the player's own
  Ref<Rect> highlightBanner;           // slides to the height of his own; all slots can have the same
  Ref<Picture> RaysTrophy, RaysChest;  // take the colours of the league, and so does its ground:
  Ref<Picture> slotLightBg, slotDarkBg;
  Ref<LeaguesSumUpPanel> leaguesSumUpPanel;
};

// All leagues, and where the player is among them.
class LeagueInfoPanel : public Component {
 public:
  // Below the ladder: a hint, or a button that calls the player back into the game, as the configuration wants it.
  Ref<GameObject> infoTabAdapted;
  Ref<Button> infoTabCTA;
  std::vector<LeagueInfoSlot> slots;  // one for each league, the lowest first
  bool explainsPercentages = false;   // also on the slots: "TOP 75% Players", not "75"
  float selectedScale = 1.1f;         // of his own
  // After a promotion the share of players grows, and is the new one when it is back, or from the beginning.
  float percentageScale = 5 / 3.0f;
  bool percentageComesFirst = false;
  // These may be missing.
  Ref<LeagueLeaderboardView> sky;
  Ref<Button> closeButton;
  Ref<Picture> avatar;
  Ref<Label> playersPercentageText;
  Ref<Rect> highlightMask, avatarIndicator;  // behind and over the slot of his league

  void Show(const LeaguesManager& leagues);
  void ShowRankUp(const LeaguesManager& leagues);  // he comes from the league below; there is no way out

 private:
  void OnCreated() override;
  void ShowAt(const LeaguesManager& leagues, int league, bool hasWaysOut);
  void SetWaysOut(bool shown);
  void StandAt(const LeaguesManager& leagues, int current);
  void SetUpSlot(LeagueInfoSlot& slot, const League& league, int distance);  // above the player's own
  void SetSlotSelected(const LeagueInfoSlot& slot, const League& league);
  void ShowPercentage(const LeaguesManager& leagues, int league);
  void DOTAnimateSequence(const LeaguesManager& leagues, int current);
  Routine Climb(const LeaguesManager& leagues);
};

}  // namespace game
