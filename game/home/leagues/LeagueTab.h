#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/parts/popups/GamePopupRequests.h"

namespace game {
class LeagueInfoPanel;

// Opens and closes the page with all leagues. The page covers the leaderboard, or a level that has not begun. It also
// opens by itself after the player's first promotion.
class LeagueTab : public Component {
 public:
  static constexpr const char* popup = GamePopupRequests::LeagueInfo;

  // Null unless its popup is open. Set it only in a scene without this popup.
  Ref<LeagueInfoPanel> infoTab;

  void OpenLeagueTab();
  void CloseLeagueTab();
  void AutoOpenInfo();    // after the first promotion: shows the page for 2.5 seconds, then continues the game
  void HighlightArrow();  // animates the leaderboard's arrows, unless the player stays in first place

  // ---- for callers outside this game ----
  void ToggleInfoTab(bool active) { active ? OpenLeagueTab() : CloseLeagueTab(); }

 private:
  void OnStart() override;
  void ShowInfo(const std::function<void(LeagueInfoPanel&)>& fill);
  void ReleaseInfo();
  bool IsPlaced() const;
  bool wasRacePopupOpen_ = false;  // the race offer was hidden, and is shown again later
  bool isAfterPromotion_ = false;  // closing the page continues the game
  Playback leaving_;               // closes the page automatically
};

}  // namespace game
