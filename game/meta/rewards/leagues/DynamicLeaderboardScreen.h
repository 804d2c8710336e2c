#pragma once
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/meta/rewards/leagues/LeaderboardClimb.h"

namespace game {
class Confetti;
class LeaderboardDrum;
class LeaderboardPlayerListItemView;
class LeagueLeaderboardView;

// What the player sees of a climb: the level's score flies to his own, his row passes its rivals, and he may go on or
// climb again for a video. A tap brings him up at once.
class DynamicLeaderboardScreen : public Component {
 public:
  Event<> MultiplierClick;  // he wants a video: the other ways on wait until they are shown anew
  Event<> Finish;           // he goes on; by itself only to the chest of a promotion

  // ---- placed by the author; there need not be all of the ways on ----
  Ref<LeagueLeaderboardView> league;  // none without leagues
  Ref<LeaderboardDrum> content;
  Ref<LeaderboardPlayerListItemView> playerListItem;
  Ref<Label> plusScoreText;
  Ref<Label> totalScoreText;  // where it is not only in his row
  Ref<Button> multiplierButton, noThanksButton, skipButton;
  Ref<Button> leaguesButton;               // to the page with all leagues
  Ref<Button> toMapButton, toTowerButton;  // out to the map, and to the second mode
  Ref<Confetti> confettiParticles;
  float secondsAtTheTop = 0.5f;  // before the chest of a promotion
  float overWaysOn = 0;          // so much higher the level's score waits where the ways on are there already

  void Show(const LeaderboardClimb& shown);  // where he stood before
  Playback Play();                           // once for each Show; ends when his way up begins
  void Skip();
  void Hide();
  bool StayNumberOne() const { return climb_.staysFirst; }

  bool OfferVideo();  // for another climb; false when it is offered already, or there is no way up
  void SetRvButtonText(const std::string& text);
  void HideButtons();  // the ways on
  void KillButtons();  // and they do not come back in this climb
  static void OnPlayerRankMoved(int places);

 private:
  void OnCreated() override;
  void Leave(bool toMap, bool toTower);
  void RiseToPlace();
  void Tick(float pitch) const;  // while he rises
  Label& Total() const;          // where the level's score flies to
  void FlyScore();
  void ShowShare(double share);
  void ShowWaysOn();
  void BlockWaysOn();
  void Arrive();

  LeaderboardClimb climb_;
  Vec2 plusSocketBottom_;
  bool hasVideo_ = false, waysOnShown_ = false;
  bool hasBegun_ = false;  // to play what was shown
  Playback climbing_;
  bool showNoThanks_ = true;
};

}  // namespace game
