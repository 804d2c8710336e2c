#pragma once
#include <vector>

#include "base/Turn.h"
#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {
class BoosterFlash;

// The booster that shows all rings of the tower in gold for some seconds, and lays a hoop with coins round one ring
// after another. The player collects a hoop by falling past it.
class MidasHandBoostManager : public KnownFromStart<MidasHandBoostManager>, public SurvivesLevelChange {
 public:
  // ---- set in the scene ----
  Ref<BoosterFlash> fx;       // shows the hand
  float fxDistance = 10;      // distance that the hand comes down
  Ref<Material> platformMat;  // material of all rings
  Color platformGoldColor;
  Template midasRing;
  Vec3 scaleForce = {0.5f, 0.5f, 0.5f};  // how much a ring swells in each direction
  float scaleSpeed = 0.25f;              // seconds that it swells
  int vibrato = 10;                      // swings per second
  float elasticity = 1;                  // how far a swing goes to the other side
  float flashingSpeed = 2;  // seconds until all rings are gold, and seconds until they have their own colour again
  float goldStays = 0;      // seconds for which all rings stay gold
  float delay = 0.25f;      // seconds from ring to ring
  int maxRings = 50;
  // This many rings below the ball neither swell nor turn, since a turn could bring a deadly piece under the ball.
  int ringsAtRest = 0;

  int colectedCoint = 0;  // hoops collected since the booster was used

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
