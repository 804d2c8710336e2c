#pragma once
#include "game/Game.h"

namespace game {
class Confetti;
class LeagueLeaderboardView;
class ParallaxUIController;
struct League;
struct ParallaxUIData;

// The medal of the league that the player leaves gives way to that of the next one. Whoever switches it on sees his own
// two; Show takes others.
class RankUpPanel : public Component {
 public:
  // ---- placed by the author ----
  Ref<LeagueLeaderboardView> league;
  Ref<Button> NextButton;
  Ref<ParallaxUIController> parallaxUIController;  // with the medal; may be missing, as the next two
  Ref<Label> RankUpText;
  Ref<Confetti> ParticlesFx;
  float secondsToNewLeague = 2.5f, secondsToNext = 0.5f;  // from the old league to the new one, and on to the button
  float secondsToLeave = 0.5f;                            // after a tap on it

  void Show(const League& from, const League& to);
  void ShowRankUpPanel(const League& shown);  // its name, sky and medal
  void ShowParallax(const ParallaxUIData& artwork);
  void OnNextClicked();

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Leave();
  Routine Change(League from, League to);
};

}  // namespace game
