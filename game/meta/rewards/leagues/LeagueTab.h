#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
class LeagueInfoPanel;

// The page with the ladder of leagues, which opens over a level that has not begun, over the leaderboard, and once by
// itself after the first promotion.
class LeagueTab : public Component {
 public:
  static constexpr const char* popup = "league-info";

  Ref<LeagueInfoPanel> infoTab;  // while its popup is there; placed by the author where the scene has no such popup

  void OpenLeagueTab();
  void CloseLeagueTab();
  void ToggleInfoTab(bool active) { active ? OpenLeagueTab() : CloseLeagueTab(); }
  void AutoOpenInfo();    // by itself, for a moment; then the game goes on
  void HighlightArrow();  // in the leaderboard

 private:
  void OnStart() override;
  void ShowInfo(const std::function<void(LeagueInfoPanel&)>& fill);
  void ReleaseInfo();
  bool IsPlaced() const;
  bool wasRacePopupOpen_ = false;  // it made room, and comes back
  bool isAfterPromotion_ = false;  // the game goes on when it closes
  Playback leaving_;               // then by itself
};

}  // namespace game
