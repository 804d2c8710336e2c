#pragma once
#include <vector>

#include "base/Curve.h"
#include "game/levels/difficulty/BallModel.h"
#include "game/levels/making/FeatureRule.h"

namespace game {

enum class PieceKind { Gap = 0, Normal = 1, Spike = 2 };

struct PieceArcs {
  PieceKind kind = PieceKind::Gap;
  std::vector<int> arcs;  // whole degrees, multiples of ArcStep
};

// How generated rings look at each difficulty. Angles are in degrees. Difficulties are from 0 to 1; the curves use them
// as their time.
struct LevelDataGeneratorSettings {
  static constexpr int ArcStep = 15;

  Curve gapCount = Curve::Linear(0, 3, 0.8f, 1);
  Curve gapArc = Curve::Linear(0, 75, 1, 30);
  Curve turn = Curve::Linear(0, 20, 1, 30);               // turn from the gap of the ring above
  float turnVariety = 25;                                 // greatest random difference from `turn`
  Curve sameDirection = Curve::Linear(0, 0.6f, 1, 0.5f);  // chance to turn further in the same direction

  Curve failShare = Curve::Linear(0, 0, 1, 0.35f);  // deadly degrees, as a share of all solid degrees
  float failNextToGapFrom = 0.6f;                   // from this difficulty on, deadly pieces may lie beside a gap
  Curve trapChance = Curve::Linear(0.3f, 0, 1, 1);  // chance that deadly pieces may lie under a gap of the ring above

  int maxRerolls = 8;            // attempts for each ring
  float scoreTolerance = 0.05f;  // accepted difference from the wanted difficulty
  std::vector<PieceArcs> pieceArcs = {
      {PieceKind::Gap, {30, 45, 60, 75}}, {PieceKind::Normal, {30, 45, 60, 75, 90}}, {PieceKind::Spike, {30, 45, 60}}};
  std::vector<FeatureRule> features;

  float startGapAngle = 87.5f;  // angle of the gap in the first ring
  float startGapRange = 30;     // allowed difference from startGapAngle
  float hardThreshold = 0.6f;   // from this difficulty on, a ring is hard
  int reliefAfter = 4;          // an easier ring follows after this number of hard rings in a row; 0: never
  float reliefFactor = 0.5f;    // factor for the difficulty of this easier ring
  // Fever stretches: rings whose gaps lie below each other, so that the ball falls through all of them into fever.
  int feverWindows = 1;                          // number of stretches
  int feverLength = 3;                           // rings in a stretch; at least 3
  float feverDifficulty = 0.1f;                  // highest difficulty of these rings
  Curve feverTurn = Curve::Linear(0, 0, 1, 15);  // turn from ring to ring in a stretch
  float finishFactor = 0.6f;                     // factor for the difficulty of the last ring

  float ballWidth = 12.2f;  // in degrees of a ring
  float turnSpeed = 360;    // how fast players can turn the tower, in degrees per second

  std::vector<int> AllowedArcs(PieceKind kind) const;
  static int MaxArc(PieceKind kind) { return kind == PieceKind::Gap ? 180 : 90; }
  const FeatureRule* RuleFor(const Template& prefab) const;  // the rule that contains this ready-made ring, or null
  BallModel CreateBallModel() const { return BallModel::FromConfigs(ballWidth, turnSpeed); }

  // ---- for callers outside this game ----
  void SnapArcs();  // rounds authored lengths to the lengths that pieces can have
};

}  // namespace game
