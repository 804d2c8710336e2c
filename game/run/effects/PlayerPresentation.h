#pragma once
#include <cstdint>
#include <vector>

#include "engine/audio/Mixer.h"
#include "game/run/effects/BallEffects.h"
#include "game/run/effects/BallSpin.h"

namespace game {
class colorSchemen;
class FeverMaterialAnimationController;
enum class FeverTypes;
class PlayerDecalController;
class PlayerPowerUpSystem;
class PlayerRunFlow;
class PoolManager;
enum class SagaMapSoundEffectType;
class SkinData;

class IPlayerPresentationContext {
 public:
  virtual ~IPlayerPresentationContext() = default;
  virtual void UpdateFeverParticles(bool isCharging, bool isFever) = 0;
  virtual Ref<engine::Animator> anim() const = 0;
  virtual bool& bonusEndLevel() = 0;
  virtual Ref<GameObject> boosterShield() const = 0;
  virtual Ref<game::colorSchemen> colorSchemen() const = 0;
  virtual std::int64_t& CurrentScore() = 0;
  virtual const PlayerEffectsProfile* defaultEffectsProfile() const = 0;
  virtual bool disableBounceRotation() const = 0;
  virtual float feverSpinEndTime() const = 0;
  virtual Ref<Material> GetMCMaterial() = 0;
  virtual bool& isInBoost() = 0;
  virtual bool& isInFever() = 0;
  virtual bool& isInShield() = 0;
  virtual bool onFever() const = 0;
  virtual Ref<PoolManager>& poolManager() = 0;
  virtual Ref<Body> m_rigidbody() const = 0;
  virtual PlayerDecalController& PlayerDecalControllerSystem() = 0;
  virtual PlayerRunFlow& PlayerRunFlowSystem() = 0;
  virtual PlayerPowerUpSystem& PowerUps() = 0;
  virtual Ref<Particles> psShieldBreak() const = 0;
  virtual Ref<Particles> psSplashOrigin() const = 0;
  virtual Ref<Particles> psSplashVTL() const = 0;
  virtual Vec3& rotDirection() = 0;
  virtual int scoreInRow() const = 0;
  virtual Ref<Sound> shieldBreak() const = 0;
  virtual Ref<GameObject> Trail() const = 0;
  virtual const std::vector<Ref<GameObject>>& feverTrails() const = 0;
  virtual bool UsesOriginalFeverVFX() const = 0;
  virtual Ref<GameObject> selectedGlow() const = 0;
  virtual Ref<GameObject> psFever() const = 0;
  virtual Ref<Particles> psBurn() const = 0;
  virtual Ref<Particles> psBurn1() const = 0;
  virtual Transform& transform() = 0;
  virtual bool& winCheck() = 0;
};

// Shows and plays what happens in the run, with the effects and sounds of the skin or with the ball's own.
class PlayerPresentation {
 public:
  explicit PlayerPresentation(IPlayerPresentationContext& ball);
  ~PlayerPresentation();

  // Call when the looks may be wrong; the next frame shows them again.
  void Invalidate() { presentationValid_ = false; }
  bool IsGlowing() const { return feverGlowActive_; }

  void BindSkin(const SkinData* skin);
  const PlayerEffectsProfile* AnimationProfile() const;  // the profile that changes the ball's animation, or null
  const PlayerEffectsProfile* DecalProfile() const;      // the profile that changes the splats, or null
  Ref<Material> MaterialOverride() const;                // replaces the ball's own material, or null
  Ref<Particles> ResolveSplash();

  void PlaySound(SagaMapSoundEffectType cue, float pitch);
  void PlayLocalSound(Ref<Sound> fallback, bool activateShield);
  void PlaySplash();
  void DoSplashAnim();
  void PlayShieldBreak();
  void PlayFeverStartBurst();
  void PlayFeverBreakShake();
  void PlayFeverBreakSound();
  void ToggleGlowVisuals(bool on);
  void ToggleFeverVisuals(bool on);

  void RandomRotationDirection() { spin_.ChooseBounceSpin(); }
  void RotateBall();  // spins the ball a little further; call in each frame
  void LateUpdate();  // call after all frame callbacks

  void SuspendForLevelTransition();   // stops the ball's animation, effects and sounds
  void ResetForNewLevel();            // like SuspendForLevelTransition; also restores the ball's original looks
  void ResumeAfterLevelTransition();  // lets the animation continue
  void Dispose();

 private:
  // The state of the run on which the looks depend. LateUpdate sets the looks when one of these values has changed, and
  // after Invalidate.
  struct Looks {
    bool timedFever = false, glow = false, shield = false, burn = false, bonusEnd = false, fever = false;
    bool isInBoost = false;
    FeverTypes boost = {};
    bool operator==(const Looks&) const = default;
  };

  bool IsAnimationDisabled() const;
  void BindAnimator();
  Ref<GameObject> ResolveSplashObject();
  Ref<Particles> SplashFallback() const;
  void PlayClip(const std::string& clip, float volume, float pitch);
  void Show(const Looks& looks, bool isCharging);
  void ShowGlow(const Looks& looks, bool isCharging);
  void ShowFeverTrails(bool on);

  IPlayerPresentationContext& player_;
  BallEffects effects_;
  BallSpin spin_;
  Ref<FeverMaterialAnimationController> feverMaterialAnimation_;
  std::vector<Ref<GameObject>> feverBursts_;
  Ref<Sound> skinAudio_;
  std::vector<PlayingSound> skinClips_;  // sounds of the skin; they end with the level
  double lastSplashTime_ = -1;

  AnimatorStates originalAnimator_;  // the animator's states before any skin
  bool originalAnimatorEnabled_ = false;
  bool originalAnimatorCaptured_ = false;
  bool originalAnimatorReplaced_ = false;
  Pose initialVisualPose_;
  bool initialTrailActive_ = false;
  bool suspended_ = false;
  bool resumeAnimatorEnabled_ = false;

  Looks shown_;
  bool presentationValid_ = false;  // false: the looks must be shown again
  Ref<GameObject> previousGlow_;
  bool feverGlowActive_ = false;
  bool glowVisualsActive_ = false;
};

}  // namespace game
