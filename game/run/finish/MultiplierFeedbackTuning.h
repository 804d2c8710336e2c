#pragma once
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/tween/Ease.h"
#include "game/common/Game.h"
#include "game/parts/vibration/HapticPreset.h"
#include "game/run/tower/MainCamera.h"

namespace game {
struct PlatformShape;

// How the multiplier is shown, how its platform breaks, and how the score grows. All times are real time, except
// `breakVfxLifetime` and the times of flying pieces.
struct MultiplierFeedbackTuning {
  // ---- the label below the score ----
  std::string labelFormat = "x{0}";
  Vec2 offsetFromScore = {0, -6};
  float screenMargin = 24;
  int firstValue = 2;
  float baseScale = 1, scalePerStep = 0.05f, maxScale = 1.5f, minScale = 0.5f;
  float appearDuration = 0.2f;
  float stepPunch = 0.25f, stepPunchDuration = 0.25f;
  // The label changes evenly from the first colour at `firstValue` to the last one at `lastColorValue`. If empty, the
  // label keeps its colour.
  std::vector<Color> stepColors;
  int lastColorValue = 12;
  float finalPunch = 0.45f, finalPunchDuration = 0.35f;
  float scaleAtBall = 1.5f;  // of the final value between ball and LevelPoints, if there are any
  // False: the label vanishes at the golden platform, the last one of the bonus end, which has its own number.
  bool showsFinishValue = true;

  // ---- slow motion ----
  float slowMoTimeScale = 0.3f;  // 1 or more: no slow motion; 0: the game stops
  float slowMoMaxDuration = 6;
  float slowMoDelay = 0.08f;

  // ---- the platform breaks ----
  Template breakVfxPrefab;
  bool breakVfxUnscaled = true;
  Vec3 breakVfxOffset;
  float breakVfxLifetime = 3;
  float breakVfxDesaturate = 70;   // reduces the saturation of the platform's colour, in percent
  bool keepsLandedPieces = false;  // true: what the ball touches stays, and the other pieces break
  int slicesPerPiece = 8;
  int prewarmPieces = 3;                              // number of pieces for which chunks and debris are prepared
  std::vector<const PlatformShape*> breakableShapes;  // shapes whose pieces are cut before the first level
  Template shardPrefab;
  int debrisPerPiece = 6;
  Vec2 debrisScaleRange = {0.3f, 0.7f};
  float breakSpeed = 22, breakRadius = 6;  // speed at the impact; from the distance `breakRadius` on, a third of it
  float outwardBias = 0.6f;
  Vec2 breakUpSpeed = {4, 10};
  float inheritBallSpeed = 0.25f;
  float shardGravity = 30, shardSpin = 420;
  float shardLifetime = 2, shardShrinkTime = 0.4f;
  float breakShakeDuration = 0.3f, breakShakeFrequency = 30, breakShakeAmplitude = 0.6f;
  ShakeType breakShakeType = ShakeType::PerlinPositional;
  HapticPreset breakHaptic = HapticPreset::Heavy;

  // ---- the score ----
  float payoffDelay = 0.3f, payoffTail = 0.2f;
  float scorePunch = 0.3f, scorePunchDuration = 0.35f;
  float countUpDuration = 0.7f;
  Ease countUpEase = Ease::OutQuad;
};

}  // namespace game
