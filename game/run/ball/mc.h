#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/ball/FeverTypes.h"
#include "game/run/ball/PlayerScoreSystem.h"
#include "game/run/effects/BallSquashStretchSettings.h"

namespace engine {
class Animator;
}

namespace game {
class BallFeverVFXVariants;
class BallMotor;
class BallSquashStretch;
class colorSchemen;
class FSMManager;
class GameManager;
struct MCParticleValuesData;
class PlatformDestructionSystem;
class PlatformProgressTracker;
class PlayerCollisionHandler;
class PlayerDecalController;
struct PlayerEffectsProfile;
class PlayerPowerUpSystem;
class PlayerPresentation;
class PlayerRunFlow;
class PlayerRunTracking;
class PoolManager;
class ReviveManager;

// The state of the ball in one run. In each level, it begins as it was in the new scene.
struct BallState {
  Ref<Transform> currentPlatform;  // the last touched piece of a ring; null after the ball passes a ring
  int currentPlatformId = 0;       // index of the next ring that the ball will pass
  int scoreInRow = 1;              // points for the next ring; grows with each ring in a row
  int boostCounter = 0;
  int RewardCoinsCollected = 0, FeverCoinsCollected = 0;
  bool isActive = true;  // false: the ball is dead or waits
  bool isGameStarted = false;
  bool isInBoost = false, isInShield = false, isInFever = false, onFever = false;
  bool setUpvelocity = false, setUpvelocityDown = false;  // bounces that were requested for the next physics step
  bool setSmallBounceVelocity = false, setBigBounceVelocity = false, setMegaBounceVelocity = false;
  bool isSpotAvailable = false, isImmortal = false, winCheck = false;
  bool bonusEndLevel = false;  // true after the bonus end; for "below the finish" see PlayerRunFlow::IsBelowFinish
  bool bossLevel = false;      // true: the rules of boss levels apply, whatever the type of the level
  bool bounceHapticLocked = false, ignoreObstaclesThisFrame = false;
  float feverSpinEndTime = 0;
  Vec3 rotDirection;
};

// The ball. It holds the state of the run, and the systems that read and change this state. It decides nothing itself,
// but passes frames, physics steps and contacts to the systems.
class mc : public SingletonMB<mc>, public BallState {
 public:
  using FeverTypes = game::FeverTypes;
  mc();
  ~mc() override;

  // ---- events ----
  Event<int> ScoreAwarded;
  // Raised with the points of the combo, and true if the HUD must praise even a small combo.
  Event<int, bool> ComboAwarded;
  // Raised with the index of the ring, the index of the last ring, the score, and whether the score is a new record.
  Event<int, int, std::int64_t, bool> RunFailed;
  Event<> OnBreakPlatform, OnFeverStart, OnFeverEnd;
  Event<int, int> OnCurentPlatformID;  // with the indexes of the ring and of the last ring
  Event<> BonusEndStarted, OnCoinViewShow, OnChestRoomClosed;
  inline static Event<int> OnPlayerScoreMultiplayed;

  // ---- set in the scene ----
  const PlayerEffectsProfile* defaultEffectsProfile = nullptr;  // lives as long as the game
  Ref<Particles> psSplashOrigin, psSplashVTL, psShieldBreak, psGlow, psBurn, psBurn1;
  Ref<Particles> extraSplash, extraSplashDeath, feverCharging, feverFull;
  Ref<GameObject> feverBoosterActivation, psFever, boosterShield, Trail;
  std::vector<Ref<GameObject>> feverTrails;
  Ref<game::colorSchemen> colorSchemen;
  Ref<Material> mcMat, decalFadeOutMaterial;
  Ref<Material> brokenMat;  // for pieces of rings that the ball smashes, as in fever; null: mcMat
  Ref<Sound> shieldActivate, shieldBreak;
  Ref<engine::Animator> anim;
  Ref<BallFeverVFXVariants> feverVFXVariants;
  const MCParticleValuesData* mcParticleValuesData = nullptr;
  Ref<Collider> bounceSphereCollider, bounceCapsuleCollider;
  BallSquashStretchSettings ballSquashStretch;
  float startDrag = 0, finalDrag = 0;  // damping at the top and at the bottom of the tower
  int feverCount = 0;                  // from this many rings in a row on, rings count for fever missions
  bool disableBounceRotation = false;
  bool shakesAtDeath = false;  // true: when the ball dies, the view shakes and the phone vibrates

  // ---- the run ----
  bool UsesOriginalFeverVFX = true;
  bool showScoreTextOnPlatformPass = false;
  Vec3 StartPosition;
  PlayerScoreSystem playerScore;

  // ---- the systems of the ball, created on first use ----
  BallMotor& BallMotorSystem();
  BallSquashStretch& BallSquashStretchSystem();
  PlatformProgressTracker& PlatformProgressTrackerSystem();
  PlayerPowerUpSystem& PowerUps();
  PlatformDestructionSystem& Destruction();
  PlayerPresentation& PlayerPresentationSystem();
  PlayerDecalController& PlayerDecalControllerSystem();
  PlayerCollisionHandler& PlayerCollisionHandlerSystem();
  PlayerRunFlow& PlayerRunFlowSystem();
  PlayerRunTracking& PlayerRunTrackingSystem();

  // ---- shortcuts to these systems ----
  static std::int64_t Score() { return PlayerScoreSystem::Total(); }
  static void SetScore(std::int64_t value) { PlayerScoreSystem::SetScore(value); }
  std::int64_t BestScore() const { return playerScore.BestScore; }
  std::int64_t CurrentScore() const { return playerScore.CurrentScore; }
  void SetCurrentScore(std::int64_t value) { playerScore.CurrentScore = value; }
  Body& m_rigidbody() const;
  Ref<Particles> psSplash();
  Ref<Particles> OriginalSplash() const { return psSplashOrigin; }
  Ref<Material> GetMCMaterial();
  bool IsInAnyBoost() const { return isInFever || isInBoost || onFever; }
  float pitch() const;
  void StartFever();
  void Shield();
  void Fever();
  void Boost(int stepCount, float boosterStepSize, FeverTypes boostType);
  void StopBoost();
  void ForceDestroyVisual(GameObject& layer, Ref<Transform> fragmentsRoot);
  Routine destroyLayerCoroutine(Ref<GameObject> layer, Ref<Transform> fragmentsRoot);
  void BreakLayer(GameObject& go, int combo);
  void ForceDestroy(Ref<Transform> platform, bool isBounce, bool showFeedback);
  void OnRestart();
  void Fail(bool skipFS);
  void ManualDeath();
  void Win(bool skipped, bool forceFromBonus);
  void Revive();
  void LevelFinishTracking(bool win);
  void StopBall();
  void RemoveSpots();
  void RemoveDecals();
  void UpdateFeverParticles(bool isCharging, bool isFever);
  void StopFeverParticles() { UpdateFeverParticles(false, false); }
  static Ref<Particles> UseParticles(Ref<Particles> particles);
  void ResetManager();

  // ---- steps of a level change within the same scene ----
  void SuspendForLevelTransition();
  void ResetForNewLevel();
  void ResumeAfterLevelTransition();

  // ---- for callers outside this game ----
  void SetBestScore(std::int64_t value) { playerScore.BestScore = value; }
  Color GetMCMatColor();
  bool IsPassingPlatforms();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnPhysicsStep() override;
  void OnContactBegin(const Contact& contact) override;
  void OnContactEnd(const Contact& contact) override;
  void OnTriggerEnter(Collider& collider) override;
  void OnDisabled() override;
  void OnPause(bool paused) override;
  void OnDestroyed() override;

 private:
  class Contexts;  // give each system access to its part of the ball
  struct Systems;
  struct Snapshot;
  void TakeSnapshot();
  void RestoreSnapshot();
  void ApplyRunConfiguration();
  void InitializeFeverVFX(int variant);
  void ColourCharging();
  void BindSkin();

  std::unique_ptr<Contexts> contexts_;
  std::unique_ptr<Systems> systems_;
  std::unique_ptr<Snapshot> initial_;
  bool chargingParticlesPlaying_ = false;
  bool fullParticlesPlaying_ = false;
  bool levelTransitionSuspended_ = false;
};

}  // namespace game
