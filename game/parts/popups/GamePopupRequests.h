#pragma once
#include <any>
#include <map>
#include <memory>
#include <string>

namespace game {
class PopupHandle;

// Opens popups that do not belong to a scene, and names all popups.
class GamePopupRequests {
 public:
  // ---- the ids of all popups; each popup has a template with this name ----

  static constexpr const char* Settings = "settings";
  static constexpr const char* Privacy = "privacy";
  static constexpr const char* Survey = "survey";
  static constexpr const char* WorldNews = "world-news";
  static constexpr const char* ArcadeCrossPromo = "arcade-cross-promo";
  static constexpr const char* PlayerProfile = "player-profile";
  static constexpr const char* SeasonalWordHunt = "seasonal-word-hunt";
  static constexpr const char* SeasonalWordHuntTutorial = "seasonal-word-hunt-tutorial";
  static constexpr const char* AccountMerge = "account-merge";
  static constexpr const char* AccountLoading = "account-loading";
  static constexpr const char* AccountSignOut = "account-signout-confirm";
  static constexpr const char* AccountDelete = "account-delete-confirm";
  static constexpr const char* AccountReplace = "account-replace-confirm";
  // Opened by a manager of a scene, with ScenePopupBindings:
  static constexpr const char* WinFlow = "win-flow";
  static constexpr const char* BonusLevel = "bonus-level";
  static constexpr const char* BossLevel = "boss-level";
  static constexpr const char* Revive = "revive";
  static constexpr const char* Missions = "challenges";
  static constexpr const char* MissionObjective = "mission-objective";
  static constexpr const char* MissionEnd = "mission-end";
  static constexpr const char* MissionRevive = "mission-revive";
  static constexpr const char* Boosters = "booster-selection";
  static constexpr const char* TrophyChest = "trophy-chest";
  static constexpr const char* ChestRoom = "chest-room";
  static constexpr const char* RaceStart = "race-start";
  static constexpr const char* RacePodium = "race-result-podium";
  static constexpr const char* RaceNoPodium = "race-result-no-podium";
  static constexpr const char* LeagueLeaderboard = "league-leaderboard";
  static constexpr const char* LeagueInfo = "league-info";
  static constexpr const char* LeagueReward = "league-reward";
  static constexpr const char* LeagueRankUp = "league-rank-up";
  static constexpr const char* SkinShop = "skin-shop";

  // ---- requests ----

  static bool CanShow(const std::string& id);  // true if there is such a popup
  static bool IsOpen(const std::string& id);   // true if the popup is on the screen, also below others
  // Opens the popup above `parent`, or without a parent when the open popups are closed. Returns the earlier request if
  // that has not ended. Returns null while popups are suspended.
  static std::shared_ptr<PopupHandle> Show(const std::string& id, std::shared_ptr<PopupHandle> parent = nullptr);
  static void ResetRequests() { requests.clear(); }                      // forgets all requests; for a new start
  static std::shared_ptr<PopupHandle> ShowAbove(const std::string& id);  // like Show, but above the topmost popup
  // Opens a new popup above the topmost one, with data for its view, even if the same popup is open already. If the
  // topmost popup is closing, the request is cancelled at once. Returns null while popups are suspended.
  static std::shared_ptr<PopupHandle> Push(const std::string& id, std::any data = {});
  // Like Push, for popups that the player must see. If the topmost popup is closing, the new one opens as soon as no
  // popup is open.
  static std::shared_ptr<PopupHandle> Insist(const std::string& id, std::any data = {});

 private:
  inline static std::map<std::string, std::shared_ptr<PopupHandle>> requests;  // requests of Show, by id
};

}  // namespace game
