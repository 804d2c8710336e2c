#pragma once
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/home/leaderboard/LeaderboardClimb.h"

namespace game {
class Confetti;
class LeaderboardDrum;
class LeaderboardPlayerListItemView;
class LeagueLeaderboardView;

// Shows a climb: the level's score flies to the player's row, the row passes its rivals, and buttons offer to continue
// or to climb again for a video. A tap finishes the climb.
class DynamicLeaderboardScreen : public Component {
 public:
  Event<> MultiplierClick;  // the player wants a video; other buttons are blocked until the next Show
  Event<> Finish;           // the player continues; raised automatically only before a promotion's chest

  // ---- set in the scene; all buttons but `skipButton` may be null ----
  Ref<LeagueLeaderboardView> league;  // null without leagues
  Ref<LeaderboardDrum> content;
  Ref<LeaderboardPlayerListItemView> playerListItem;
  Ref<Label> plusScoreText;
  Ref<Label> totalScoreText;  // if the score is also shown outside of the player's row
  Ref<Button> multiplierButton, noThanksButton, skipButton;
  Ref<Button> leaguesButton;               // opens the page with all leagues
  Ref<Button> toMapButton, toTowerButton;  // lead to the map, and to the second mode
  Ref<Confetti> confettiParticles;
  float secondsAtTheTop = 0.5f;  // before a promotion's chest
  // How much higher `plusScoreText` starts if the player is already first. The buttons then appear below it at once.
  float overWaysOn = 0;

  void Show(const LeaderboardClimb& shown);  // shows the state before the climb
  Playback Play();                           // works once for each Show; ends when the row begins to rise
  void Skip();
  void Hide();
  void HighlightLeague();  // shows the arrows beside the medal, unless the player stays at the top of the last league
  bool StayNumberOne() const { return climb_.staysFirst; }

  // Adds `multiplierButton` to the buttons of this climb. Returns false if it was added before, after KillButtons, in a
  // climb with a promotion, or while the screen is hidden.
  bool OfferVideo();
  void SetRvButtonText(const std::string& text);
  void HideButtons();
  void KillButtons();  // hides the buttons for the rest of this climb

  // ---- for callers outside this game ----
  static void OnPlayerRankMoved(int places);

 private:
  void OnCreated() override;
  void Leave(bool toMap, bool toTower);
  void RiseToPlace();
  void Tick(float pitch) const;  // sound of the rising row
  Label& Total() const;          // target of the flying score
  void FlyScore();
  void ShowShare(double share);
  void ShowWaysOn();
  void BlockWaysOn();
  void Arrive();

  LeaderboardClimb climb_;
  Vec2 plusSocketBottom_;
  bool hasVideo_ = false, waysOnShown_ = false;
  bool hasBegun_ = false;  // Play or Skip was called since Show
  Playback climbing_;
  bool showNoThanks_ = true;
};

}  // namespace game
