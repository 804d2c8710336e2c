#pragma once
#include <vector>

#include "base/Turn.h"
#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"
#include "game/kits/SingletonMB.h"

namespace game {
class BoosterFlash;

// The booster that turns the tower's rings to gold, one after another, and hangs a coin on each.
class MidasHandBoostManager : public KnownFromStart<MidasHandBoostManager>, public SurvivesLevelChange {
 public:
  // ---- set in the scene ----
  Ref<BoosterFlash> fx;       // the hand
  float fxDistance = 10;      // distance that the hand comes down
  Ref<Material> platformMat;  // of all rings
  Color platformGoldColor;
  Template midasRing;
  Vec3 scaleForce = {0.5f, 0.5f, 0.5f};  // how much a ring swells, and for how many seconds
  float scaleSpeed = 0.25f;
  int vibrato = 10;         // swings per second
  float elasticity = 1;     // how far a swing goes to the other side
  float flashingSpeed = 2;  // seconds until all rings are gold, and the same back
  float goldStays = 0;      // seconds between the two
  float delay = 0.25f;      // seconds from ring to ring
  int maxRings = 50;
  int ringsAtRest = 0;  // the next rings that do not swing: the ball above them could land on something deadly

  int colectedCoint = 0;  // since the booster was used

  void UseBooster();
  void SuspendForLevelTransition() override;

 private:
  Routine Gild();
  void GildRing(GameObject& ring, bool spins);
  void Flash();
  void ShowGold(float amount, float brightness);

  Color baseMain_, baseMid_, baseSpec_, shownMain_;
  Playback flash_;
  float direction_ = 1;
};

}  // namespace game
