#pragma once
#include "game/Game.h"

namespace game {
class Confetti;
class LeagueLeaderboardView;
class ParallaxUIController;
struct League;

// The medal of the league that the player leaves gives way to that of the next one.
class RankUpPanel : public Component {
 public:
  // ---- placed by the author ----
  Ref<LeagueLeaderboardView> league;
  Ref<ParallaxUIController> parallaxUIController;  // with the medal
  Ref<Label> RankUpText;
  Ref<Button> NextButton;
  Ref<Confetti> ParticlesFx;

  void Show(const League& from, const League& to);

 private:
  void OnCreated() override;
  void ShowLeague(const League& shown);
  Routine Change(const League* from, const League* to);
};

}  // namespace game
