#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/ui/popups/GamePopupRequests.h"

namespace game {
class LeagueInfoPanel;

// The page with all leagues. Opens over a level that has not begun, over the leaderboard, and once automatically after
// the first promotion.
class LeagueTab : public Component {
 public:
  static constexpr const char* popup = GamePopupRequests::LeagueInfo;

  Ref<LeagueInfoPanel> infoTab;  // set while its popup is open, or placed in a scene without the popup

  void OpenLeagueTab();
  void CloseLeagueTab();
  void ToggleInfoTab(bool active) { active ? OpenLeagueTab() : CloseLeagueTab(); }
  void AutoOpenInfo();    // shows the page for a moment, then continues the game
  void HighlightArrow();  // in the leaderboard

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
