#pragma once
#include <optional>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/flow/MainCamera.h"
#include "game/kits/HapticPreset.h"
#include "game/presentation/levelend/LevelFinishFeelController.h"

namespace engine {
class Animator;
}

namespace game {
class BonusEndPlatformView;

struct FinishHitFeedbackTuning {
  struct HitVfx {
    Template prefab = {};
    Vec3 offset = {};
    float scale = 1;
    float densityMultiplier = 1;  // of the number of particles
    float lifetime = 3;
  };
  struct HitIntensity {
    std::vector<HitVfx> vfx = {};          // at the ball
    std::vector<HitVfx> platformVfx = {};  // at the axis of the tower, as high as the ball
    float shakeDuration = 0.2f, shakeFrequency = 25, shakeAmplitude = 0.3f;
    ShakeType shakeType = ShakeType::PerlinPositional;
    HapticPreset haptic = HapticPreset::Medium;
    float textScale = 1;
  };

  HitIntensity lightHit, strongHit;  // strong: in fever
  bool flashScreenWhiteEnabled = true;
  HitVfx multiplierPlatformPassed;
  // The text, in real time.
  std::optional<Vec2> offsetFromScore = Vec2{0, -6};  // none: it stays where the author has put it
  float textDelay = 0.05f, textStartScale = 0.3f;
  float scaleInDuration = 0.2f;
  Ease scaleInEase = Ease::OutBack;
  float holdDuration = 0.35f, fadeOutDuration = 0.3f, fadeOutRise = 60;
  float makeRoomDuration = 0.1f;  // when the multiplier comes
};

// Makes the arrival at the finish a blow: sparks, a shake, a haptic, a white flash and a word.
class FinishHitFeedback : public LevelFinishFeelFeature {
 public:
  Ref<Rect> textRoot;
  Ref<Group> textGroup;
  const FinishHitFeedbackTuning* tuning = nullptr;  // lives as long as the game
  Ref<engine::Animator> flashWhiteTimeline;         // its state "Flash"

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  using HitVfx = FinishHitFeedbackTuning::HitVfx;
  void OnFinishHit(bool onFever, Vec3 position);
  void OnMultiplierStepped(int value);
  void OnMultiplierPlatformPassed(Vec3 position, std::optional<Color> platformColor);
  void OnFinalHit(Ref<BonusEndPlatformView>, Vec3) { FlashWhite(); }

  void Spawn(const HitVfx& effect, Vec3 position, std::optional<Color> color);
  void FlashWhite();
  void ShowText(float scale);
  void HideText();

  std::vector<Ref<GameObject>> spawned_;
  std::optional<Vec2> textHome_;  // while it is shown: where it stood before
  Playback textSequence_;
};

}  // namespace game
