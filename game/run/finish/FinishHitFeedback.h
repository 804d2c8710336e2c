#pragma once
#include <optional>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/parts/vibration/HapticPreset.h"
#include "game/run/finish/LevelFinishFeelController.h"
#include "game/run/tower/MainCamera.h"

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
    float densityMultiplier = 1;  // scales the number of particles
    float lifetime = 3;
  };
  struct HitIntensity {
    std::vector<HitVfx> vfx = {};          // at the ball
    std::vector<HitVfx> platformVfx = {};  // at the axis of the tower, at the height of the ball
    float shakeDuration = 0.2f, shakeFrequency = 25, shakeAmplitude = 0.3f;
    ShakeType shakeType = ShakeType::PerlinPositional;
    HapticPreset haptic = HapticPreset::Medium;
    float textScale = 1;
  };

  HitIntensity lightHit, strongHit;  // strongHit is used in fever
  bool flashScreenWhiteEnabled = true;
  HitVfx multiplierPlatformPassed;
  // The text that appears with the hit. Its times are in real time.
  // From the middle of the score's lower edge, in canvas units. Empty: the text stays at its place in the scene.
  std::optional<Vec2> offsetFromScore = Vec2{0, -6};
  float textDelay = 0.05f, textStartScale = 0.3f;
  float scaleInDuration = 0.2f;
  Ease scaleInEase = Ease::OutBack;
  float holdDuration = 0.35f, fadeOutDuration = 0.3f, fadeOutRise = 60;
  float makeRoomDuration = 0.1f;  // time to fade out when the multiplier appears
};

// Effects when the ball hits the finish: sparks, a shake, a vibration, a white flash and a text. Also shows sparks at
// each multiplier platform that the ball passes, and a flash at the last one.
class FinishHitFeedback : public LevelFinishFeelFeature {
 public:
  Ref<Rect> textRoot;
  Ref<Group> textGroup;
  const FinishHitFeedbackTuning* tuning = nullptr;  // lives as long as the game
  Ref<engine::Animator> flashWhiteTimeline;         // must have the state "Flash"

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
  std::optional<Vec2> textHome_;  // position before the text is shown; empty while it is hidden
  Playback textSequence_;
};

}  // namespace game
