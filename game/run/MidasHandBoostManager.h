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

// The booster that turns the tower's rings to gold, one after the other, and hangs a coin on each.
class MidasHandBoostManager : public KnownFromStart<MidasHandBoostManager>, public SurvivesLevelChange {
 public:
  // ---- placed by the author ----
  Ref<BoosterFlash> fx;       // the hand
  float fxDistance = 10;      // by which it comes down
  Ref<Material> platformMat;  // of all rings
  Color platformGoldColor;
  Template midasRing;
  Vec3 scaleForce = {0.5f, 0.5f, 0.5f};  // how much a ring swells, for so many seconds
  float scaleSpeed = 0.25f;
  int vibrato = 10;         // swings in a second
  float elasticity = 1;     // how far they go to the other side
  float flashingSpeed = 2;  // seconds until all is gold, and as many back
  float goldStays = 0;      // seconds in between
  float delay = 0.25f;      // from ring to ring
  int maxRings = 50;
  int ringsAtRest = 0;  // so many next ones do not swing: a ball above them could land on something deadly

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
