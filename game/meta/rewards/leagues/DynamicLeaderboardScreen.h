#pragma once
#include "base/Event.h"
#include "game/Game.h"
#include "game/meta/rewards/leagues/LeaderboardClimb.h"

namespace game {
class Confetti;
class DynamicLeaderboardContentView;
class LeaderboardPlayerListItemView;
class LeagueLeaderboardView;

// What the player sees of a climb: the level's score flies to his own, his row passes its rivals, and he may go on or
// climb again for a video. A tap brings him up at once.
class DynamicLeaderboardScreen : public Component {
 public:
  Event<> MultiplierClick;
  Event<> Finish;  // he goes on; by itself after a while, for other screens may ask for his tap

  // ---- placed by the author ----
  Ref<LeagueLeaderboardView> league;
  Ref<DynamicLeaderboardContentView> content;
  Ref<LeaderboardPlayerListItemView> playerListItem;
  Ref<Label> plusScoreText;
  Ref<Button> multiplierButton, noThanksButton, skipButton;
  Ref<Button> leaguesButton, toMapButton;  // to the page with all leagues, and out to the map
  Ref<Confetti> confettiParticles;

  void Show(const LeaderboardClimb& shown);
  bool OfferVideo();        // for another climb; false when it is offered already, or there is no way up
  void LetLeave(bool may);  // not while a video is on its way

 private:
  void OnCreated() override;
  Routine Play();
  void FlyScore();
  void ShowShare(double share);
  void ShowWaysOn();
  void Skip();
  void Arrive();
  void StayOpen();
  Routine GoOnAfter(double seconds);

  LeaderboardClimb climb_;
  Vec2 plusSocketBottom_;
  RoutineHandle wayOn_;
  bool hasVideo_ = false, waysOnShown_ = false, staysOpen_ = false;
};

}  // namespace game
