#pragma once
#include <cstdint>
#include <functional>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/run/finish/LevelFinishFeelController.h"
#include "game/run/finish/PlatformShards.h"
#include "game/run/finish/SlowMotion.h"

namespace game {
class LevelPoints;
class ScoreBankFeedback;

// Shows the multiplier below the score while the ball falls from step to step. At the end, the platform breaks in slow
// motion and the score is multiplied.
class MultiplierFeedback : public LevelFinishFeelFeature {
 public:
  inline static Event<Color> StepColorChanged;

  Ref<Rect> multiplierRoot;
  Ref<Label> multiplierLabel;
  Ref<Group> multiplierGroup;
  Ref<LevelPoints> levelPoints;                      // null: the multiplier flies to the score itself
  const MultiplierFeedbackTuning* tuning = nullptr;  // lives as long as the game

  using SetScore = std::function<void(std::int64_t)>;

  // ---- for callers outside this game ----
  // Shows how the score is multiplied. The game calls LevelFinishFeelEvents::Payoff instead, which does the same.
  Routine RunPayoff(std::int64_t oldScore, std::int64_t newScore, int multiplier, SetScore setScore);

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  struct PayoffHandler;  // identifies the handler that this component has set

  void Reset();
  void OnFinishHit(bool, Vec3) { Reset(); }
  void OnMultiplierStepped(int value);
  void OnFinalHit(Ref<BonusEndPlatformView> platform, Vec3 position);

  void ShowFinal(int value);
  void JumpOutOfBall();
  void ShowValue(int value, float punch, float seconds);
  void Appear(float scale);
  void PunchLabel(float scale, float punch, float seconds);
  Color StepColor(int value) const;
  float ScaleFor(int value) const;
  float FittingScale() const;
  void PlaceLabel();
  void HideLabel();
  void PunchScore();
  void RestoreScore();

  static Routine PayOff(Ref<MultiplierFeedback> self, std::int64_t oldScore, std::int64_t newScore, int multiplier,
                        SetScore setScore);
  static Routine LandInScore(Ref<MultiplierFeedback> self, Ref<ScoreBankFeedback> bank, std::int64_t oldScore,
                             std::int64_t newScore, SetScore setScore);
  static Routine MultiplyPoints(Ref<MultiplierFeedback> self, Ref<ScoreBankFeedback> bank, std::int64_t oldScore,
                                std::int64_t newScore, int multiplier, SetScore setScore);
  static Routine GrowScore(Ref<MultiplierFeedback> self, MultiplierFeedbackTuning tuning, std::int64_t oldScore,
                           std::int64_t newScore, SetScore setScore);

  PlatformShards shards_;
  SlowMotion slowMotion_;
  int shownValue_ = 0;  // 0: no value is shown
  Vec2 labelHome_;      // position of the label if the place of the score is unknown
  Playback labelTween_, scoreTween_;
  Ref<Rect> punchedAnchor_;
  Vec3 punchedAnchorScale_;
};

}  // namespace game
