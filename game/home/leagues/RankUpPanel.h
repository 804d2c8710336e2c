#pragma once
#include "game/common/Game.h"

namespace game {
class Confetti;
class LeagueLeaderboardView;
class ParallaxUIController;
struct League;
struct ParallaxUIData;

// Replaces the medal of the old league by that of the next one. Enabling the object shows the player's own promotion.
// `Show` shows a promotion between any two leagues.
class RankUpPanel : public Component {
 public:
  // ---- set in the scene ----
  Ref<LeagueLeaderboardView> league;
  Ref<Button> NextButton;
  Ref<ParallaxUIController> parallaxUIController;  // shows the medal; may be null, like `RankUpText` and `ParticlesFx`
  Ref<Label> RankUpText;
  Ref<Confetti> ParticlesFx;
  float secondsToNewLeague = 2.5f, secondsToNext = 0.5f;  // until the new league appears, and from there to the button
  float secondsToLeave = 0.5f;                            // after a tap on the button

  void Show(const League& from, const League& to);
  void ShowRankUpPanel(const League& shown);  // name, sky and medal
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
