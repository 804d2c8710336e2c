#include "game/run/ball/mc.h"

#include <cmath>
#include <optional>

#include "engine/audio/Sound.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/Objects.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/common/helpers/PoolManager.h"
#include "game/levels/rings/GamePlatformItemView.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/run/ball/BallMotor.h"
#include "game/run/ball/BallVisualMotion.h"
#include "game/run/ball/PlatformDestructionSystem.h"
#include "game/run/ball/PlatformProgressTracker.h"
#include "game/run/ball/PlayerCollisionHandler.h"
#include "game/run/ball/PlayerPowerUpSystem.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/PlayerRunTracking.h"
#include "game/run/ballskins/BallDresser.h"
#include "game/run/ballskins/ChallengeManager.h"
#include "game/run/ballskins/IBallShop.h"
#include "game/run/controls/PlayerController.h"
#include "game/run/effects/BallFeverVFXVariants.h"
#include "game/run/effects/BallSquashStretch.h"
#include "game/run/effects/MCParticleValuesData.h"
#include "game/run/effects/PlayerDecalController.h"
#include "game/run/effects/PlayerPresentation.h"
#include "game/run/finish/ScoreStreak.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/flow/VisualTransitionController.h"
#include "game/run/hud/UI.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/missions/SingularMissionProgressView.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/MainCamera.h"
#include "game/run/tower/ThemeManager.h"
#include "game/run/tower/colorSchemen.h"

namespace game {

// ---- the parts of the ball that each system can use ----

class mc::Contexts final : public IBallMotorContext,
                           public IPlatformProgressTrackerContext,
                           public IPlayerPowerUpSystemContext,
                           public IPlatformDestructionSystemContext,
                           public IPlayerCollisionHandlerContext,
                           public IPlayerRunFlowContext,
                           public IPlayerRunTrackingContext,
                           public IPlayerPresentationContext,
                           public IPlayerDecalControllerContext,
                           public IBallSquashStretchContext {
 public:
  explicit Contexts(mc& owner) : ball(owner) {}
  mc& ball;
  Ref<PoolManager> pools;
  Ref<Camera> camera;
  Ref<Body> body;

  BallMotor& BallMotorSystem() override { return ball.BallMotorSystem(); }
  BallSquashStretch& BallSquashStretchSystem() override { return ball.BallSquashStretchSystem(); }
  PlatformProgressTracker& PlatformProgressTrackerSystem() override { return ball.PlatformProgressTrackerSystem(); }
  PlayerPowerUpSystem& PowerUps() override { return ball.PowerUps(); }
  PlatformDestructionSystem& Destruction() override { return ball.Destruction(); }
  PlayerPresentation& PlayerPresentationSystem() override { return ball.PlayerPresentationSystem(); }
  PlayerDecalController& PlayerDecalControllerSystem() override { return ball.PlayerDecalControllerSystem(); }
  PlayerRunFlow& PlayerRunFlowSystem() override { return ball.PlayerRunFlowSystem(); }
  PlayerRunTracking& PlayerRunTrackingSystem() override { return ball.PlayerRunTrackingSystem(); }

  void ReportScoreAward(int amount) override {
    if (!ScoreStreak::Enabled()) ball.ScoreAwarded.Raise(amount);
  }
  void ReportComboAward(int amount, bool force) override { ball.ComboAwarded.Raise(amount, force); }
  void ReportFailure(int platformId, int lastPlatformId, std::int64_t value, bool newBest) override {
    ball.RunFailed.Raise(platformId, lastPlatformId, value, newBest);
  }
  bool IsBurning() const override { return ball.IsInAnyBoost(); }
  void OnBreakPlatform() override { ball.OnBreakPlatform.Raise(); }
  void OnCurentPlatformID(int current, int last) override { ball.OnCurentPlatformID.Raise(current, last); }
  void OnFeverStart() override { ball.OnFeverStart.Raise(); }
  void OnFeverEnd() override { ball.OnFeverEnd.Raise(); }
  void BonusEndStarted() override { ball.BonusEndStarted.Raise(); }
  void UpdateFeverParticles(bool isCharging, bool isFever) override { ball.UpdateFeverParticles(isCharging, isFever); }
  RoutineHandle StartRoutine(Routine routine) override { return ball.StartRoutine(std::move(routine)); }
  void StopRoutine(RoutineHandle& routine) override { routine.Stop(); }

  bool& ignoreObstaclesThisFrame() override { return ball.ignoreObstaclesThisFrame; }
  bool& isActive() override { return ball.isActive; }
  bool& isImmortal() override { return ball.isImmortal; }
  bool& isInBoost() override { return ball.isInBoost; }
  bool& isInFever() override { return ball.isInFever; }
  bool& isInShield() override { return ball.isInShield; }
  bool& onFever() override { return ball.onFever; }
  bool onFever() const override { return ball.onFever; }
  bool& bossLevel() override { return ball.bossLevel; }
  bool& bonusEndLevel() override { return ball.bonusEndLevel; }
  bool& bounceHapticLocked() override { return ball.bounceHapticLocked; }
  bool& winCheck() override { return ball.winCheck; }
  bool& setUpvelocity() override { return ball.setUpvelocity; }
  bool& setUpvelocityDown() override { return ball.setUpvelocityDown; }
  bool& setSmallBounceVelocity() override { return ball.setSmallBounceVelocity; }
  bool& setBigBounceVelocity() override { return ball.setBigBounceVelocity; }
  bool& setMegaBounceVelocity() override { return ball.setMegaBounceVelocity; }
  bool isSpotAvailable() const override { return ball.isSpotAvailable; }
  bool disableBounceRotation() const override { return ball.disableBounceRotation; }
  bool shakesAtDeath() const override { return ball.shakesAtDeath; }
  bool showScoreTextOnPlatformPass() const override { return ball.showScoreTextOnPlatformPass; }
  bool UsesOriginalFeverVFX() const override { return ball.UsesOriginalFeverVFX; }

  int& currentPlatformId() override { return ball.currentPlatformId; }
  int currentPlatformId() const override { return ball.currentPlatformId; }
  int& scoreInRow() override { return ball.scoreInRow; }
  int scoreInRow() const override { return ball.scoreInRow; }
  int& boostCounter() override { return ball.boostCounter; }
  int& FeverCoinsCollected() override { return ball.FeverCoinsCollected; }
  int FeverCoinsCollected() const override { return ball.FeverCoinsCollected; }
  int& RewardCoinsCollected() override { return ball.RewardCoinsCollected; }
  int RewardCoinsCollected() const override { return ball.RewardCoinsCollected; }
  int feverCount() const override { return ball.feverCount; }
  std::int64_t& CurrentScore() override { return ball.playerScore.CurrentScore; }
  float startDrag() const override { return ball.startDrag; }
  float finalDrag() const override { return ball.finalDrag; }
  float& feverSpinEndTime() override { return ball.feverSpinEndTime; }
  float feverSpinEndTime() const override { return ball.feverSpinEndTime; }
  float pitch() const override { return ball.pitch(); }
  Vec3& rotDirection() override { return ball.rotDirection; }

  Transform& transform() override { return ball.Place(); }
  GameObject& gameObject() override { return ball.Object(); }
  Body& m_rigidbody() override { return *body; }
  Ref<Body> m_rigidbody() const override { return body; }
  Ref<Transform>& currentPlatform() override { return ball.currentPlatform; }
  Ref<Camera> m_camera() const override { return camera; }
  Ref<FSMManager> fsmManager() const override { return FSMManager::Instance(); }
  Ref<PoolManager>& poolManager() override { return pools; }
  Ref<game::colorSchemen> colorSchemen() const override { return ball.colorSchemen; }

  Ref<engine::Animator> anim() const override { return ball.anim; }
  Ref<Material> mcMat() const override { return ball.mcMat; }
  Ref<Material> burningMat() const override {
    return ball.colorSchemen ? ball.colorSchemen->FeverLook(ball.PowerUps().currentBoostType) : ball.mcMat;
  }
  Ref<Material> brokenMat() const override { return ball.brokenMat; }
  Ref<Material> GetMCMaterial() override { return ball.GetMCMaterial(); }
  Ref<Material> decalFadeOutMaterial() const override { return ball.decalFadeOutMaterial; }
  const PlayerEffectsProfile* defaultEffectsProfile() const override { return ball.defaultEffectsProfile; }
  Ref<Particles> extraSplash() const override { return ball.extraSplash; }
  Ref<Particles> extraSplashDeath() const override { return ball.extraSplashDeath; }
  Ref<Particles> psShieldBreak() const override { return ball.psShieldBreak; }
  Ref<Particles> psSplashOrigin() const override { return ball.psSplashOrigin; }
  Ref<Particles> psSplashVTL() const override { return ball.psSplashVTL; }
  Ref<Particles> psBurn() const override { return ball.psBurn; }
  Ref<Particles> psBurn1() const override { return ball.psBurn1; }
  Ref<GameObject> psFever() const override { return ball.psFever; }
  Ref<GameObject> boosterShield() const override { return ball.boosterShield; }
  Ref<GameObject> Trail() const override { return ball.Trail; }
  const std::vector<Ref<GameObject>>& feverTrails() const override { return ball.feverTrails; }
  Ref<GameObject> selectedGlow() const override {
    return ball.psGlow ? Ref<GameObject>(ball.psGlow->Object()) : nullptr;
  }
  Ref<Sound> shieldActivate() const override { return ball.shieldActivate; }
  Ref<Sound> shieldBreak() const override { return ball.shieldBreak; }
  const BallSquashStretchSettings& ballSquashStretch() const override { return ball.ballSquashStretch; }
  Ref<Collider> bounceSphereCollider() const override { return ball.bounceSphereCollider; }
  Ref<Collider> bounceCapsuleCollider() const override { return ball.bounceCapsuleCollider; }
};

struct mc::Systems {
  std::optional<BallMotor> motor;
  std::optional<BallSquashStretch> squash;
  std::optional<PlatformProgressTracker> tracker;
  std::optional<PlayerPowerUpSystem> powerUps;
  std::optional<PlatformDestructionSystem> destruction;
  std::optional<PlayerPresentation> presentation;
  std::optional<PlayerDecalController> decals;
  std::optional<PlayerCollisionHandler> collisions;
  std::optional<PlayerRunFlow> flow;
  std::optional<PlayerRunTracking> tracking;
};

// The original state of the ball in its scene. Restored for the next level in the same scene.
struct mc::Snapshot {
  Vec3 position, scale;
  Rotation rotation;
  BallState state;
  bool kinematic = false, detectsCollisions = true, usesGravity = true, movesSideways = false;
  float startDrag = 0, finalDrag = 0, damping = 0, spinDamping = 0;
  std::vector<std::pair<Ref<Collider>, bool>> colliders;
};

mc::mc()
    : contexts_(std::make_unique<Contexts>(*this)),
      systems_(std::make_unique<Systems>()),
      initial_(std::make_unique<Snapshot>()) {}
mc::~mc() = default;

template <class System, class Context>
static System& Made(std::optional<System>& system, Context& context) {
  if (!system) system.emplace(context);
  return *system;
}
BallMotor& mc::BallMotorSystem() { return Made(systems_->motor, *contexts_); }
BallSquashStretch& mc::BallSquashStretchSystem() { return Made(systems_->squash, *contexts_); }
PlatformProgressTracker& mc::PlatformProgressTrackerSystem() { return Made(systems_->tracker, *contexts_); }
PlayerPowerUpSystem& mc::PowerUps() { return Made(systems_->powerUps, *contexts_); }
PlatformDestructionSystem& mc::Destruction() { return Made(systems_->destruction, *contexts_); }
PlayerPresentation& mc::PlayerPresentationSystem() { return Made(systems_->presentation, *contexts_); }
PlayerDecalController& mc::PlayerDecalControllerSystem() { return Made(systems_->decals, *contexts_); }
PlayerCollisionHandler& mc::PlayerCollisionHandlerSystem() { return Made(systems_->collisions, *contexts_); }
PlayerRunFlow& mc::PlayerRunFlowSystem() { return Made(systems_->flow, *contexts_); }
PlayerRunTracking& mc::PlayerRunTrackingSystem() { return Made(systems_->tracking, *contexts_); }

// ---- shortcuts to the systems ----

Body& mc::m_rigidbody() const { return *contexts_->body; }
Ref<Particles> mc::psSplash() { return PlayerPresentationSystem().ResolveSplash(); }
Ref<Material> mc::GetMCMaterial() {
  const Ref<Material> skin = PlayerPresentationSystem().MaterialOverride();
  return skin ? skin : mcMat;
}
Color mc::GetMCMatColor() {
  const Ref<Material> material = GetMCMaterial();
  if (!material) return Color::White;
  return material->Color(material != mcMat && material->Has("_Color") ? "_Color" : "_ColorMain");
}
bool mc::IsPassingPlatforms() { return Clock::GameTime() - PlatformProgressTrackerSystem().lastPassTime < 0.5; }
float mc::pitch() const {
  const float climbed = static_cast<float>(scoreInRow) * 0.2f / static_cast<float>(Base::levelNumber());
  return 1 + climbed * Config<SoundsList>().PassPitchFactor;
}
void mc::StartFever() { PowerUps().StartFever(); }
void mc::Shield() { PowerUps().Shield(); }
void mc::Fever() { PowerUps().Fever(); }
void mc::Boost(int stepCount, float boosterStepSize, FeverTypes boostType) {
  PowerUps().Boost(stepCount, boosterStepSize, boostType);
}
void mc::StopBoost() { PowerUps().StopBoost(); }
void mc::ForceDestroyVisual(GameObject& layer, Ref<Transform> fragmentsRoot) {
  Destruction().ForceDestroyVisual(layer, fragmentsRoot);
}
Routine mc::destroyLayerCoroutine(Ref<GameObject> layer, Ref<Transform> fragmentsRoot) {
  return Destruction().destroyLayerCoroutine(layer, fragmentsRoot);
}
void mc::BreakLayer(GameObject& go, int combo) { PlatformProgressTrackerSystem().BreakLayer(go, combo); }
void mc::ForceDestroy(Ref<Transform> platform, bool isBounce, bool showFeedback) {
  PlatformProgressTrackerSystem().ForceDestroy(platform, isBounce, showFeedback);
}
void mc::OnRestart() { PlayerRunFlowSystem().OnRestart(); }
void mc::Fail(bool skipFS) { PlayerRunFlowSystem().Fail(skipFS); }
void mc::ManualDeath() { PlayerRunFlowSystem().ManualDeath(); }
void mc::Win(bool, bool forceFromBonus) { PlayerRunFlowSystem().Win(false, forceFromBonus); }
void mc::Revive() { PlayerRunFlowSystem().Revive(); }
void mc::LevelFinishTracking(bool win) { PlayerRunTrackingSystem().LevelFinishTracking(win); }
void mc::StopBall() { BallMotorSystem().StopBall(); }
void mc::RemoveSpots() { PlayerDecalControllerSystem().RemoveSpots(); }
void mc::RemoveDecals() { PlayerDecalControllerSystem().RemoveDecals(); }

void mc::ResetManager() {
  if (systems_->powerUps) systems_->powerUps->Suspend();
  RemoveDecals();
}

// ---- callbacks of the engine ----

void mc::OnCreated() {
  StartPosition = Place().Position();
  isSpotAvailable = true;
  playerScore.BestScore = PlayerPrefsLong::Get(PlayerPrefsKeys::VORTEL_BEST_SCORE, 0);
  PlayerRunFlowSystem();
  contexts_->body = Get<Body>();
  TakeSnapshot();
  InitializeFeverVFX(Config<VTL_BallVFX>().vfxVariant);
  PlayerPresentationSystem();
  BallSquashStretchSystem();
  Destruction();
  contexts_->pools = PoolManager::Instance();
  if (const Ref<GameManager> game = Expected<GameManager>()) game->currentLevelWon = false;
  GamePlatformView::OnItemBreaks.Add(this, [this](GamePlatformView& ring, GamePlatformItemView& item) {
    if (Instance().Get() == this) ring.StartRoutine(destroyLayerCoroutine(item.Object(), nullptr));
  });
}

void mc::TakeSnapshot() {
  const Body& body = m_rigidbody();
  *initial_ = {.position = Place().Position(),
               .scale = Place().Scale(),
               .rotation = Place().Rotation(),
               .state = *this,
               .kinematic = body.IsKinematic(),
               .detectsCollisions = body.DetectsCollisions(),
               .usesGravity = body.UsesGravity(),
               .movesSideways = body.MovesSideways(),
               .startDrag = startDrag,
               .finalDrag = finalDrag,
               .damping = body.Damping(),
               .spinDamping = body.AngularDamping(),
               .colliders = {}};
  for (const Ref<Collider>& collider : Object().FindAllBelow<Collider>()) {
    initial_->colliders.emplace_back(collider, collider->IsEnabled());
  }
}

void mc::OnStart() {
  if (const auto mission = SingularMissionProgressView::Instance()) mission->ShowDiskReward(false);
  PlayerRunTrackingSystem().reviveCount = 0;
  ApplyRunConfiguration();
  playerScore.CurrentScore = 0;
  if (const Ref<UI> ui = Expected<UI>(); ui && !PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Exists()) ui->isNewCative = true;
  if (!SceneLoader::IsGameplayPrewarming())
    ChallengeManager::ChallengePointsEarned(ChallengeType::CT_Game_Start, 1, false, true);
  currentPlatform = nullptr;
  if (const Ref<GameManager> game = Expected<GameManager>()) game->OnRestart.Add(this, &mc::OnRestart);
  if (const Ref<ReviveManager> revives = Expected<ReviveManager>()) revives->OnRevive.Add(this, &mc::Revive);
  OnChestRoomClosed.Add(this, [this] { PlayerRunFlowSystem().CloseChestRoom(); });
  contexts_->camera = Camera::Main();
  BindSkin();
  BallDresser::OnMCSkinChanged.Add(this, [this](const SkinData* skin) { PlayerPresentationSystem().BindSkin(skin); });
  if (const Ref<ThemeManager> themes = Expected<ThemeManager>()) themes->RebindPlayerSkin();
  VisualTransitionController::FadeIn.Raise();
}

void mc::BindSkin() {
  const Ref<BallDresser> skins = BallDresser::Instance();
  PlayerPresentationSystem().BindSkin(skins ? skins->GetSkinData() : nullptr);
}

void mc::ApplyRunConfiguration() {
  const KWGameplayTweaksConfig& tweaks = Config<KWGameplayTweaksConfig>();
  showScoreTextOnPlatformPass = Config<VTL_SimplerUIConfig_Extensions>().ScoreTextOnPlatformPass;
  startDrag = tweaks.IsNewDrag ? tweaks.startDrag : initial_->startDrag;
  finalDrag = tweaks.IsNewDrag ? tweaks.finalDrag : initial_->finalDrag;
  const bool sphere = Config<VTL_BallConfigs>().colliderType == 0;
  if (bounceSphereCollider) bounceSphereCollider->SetEnabled(sphere);
  if (bounceCapsuleCollider) bounceCapsuleCollider->SetEnabled(!sphere);
  Body::SetGravity({0, -std::abs(static_cast<float>(tweaks.Gravity)), 0});
}

void mc::OnFrame() {
  if (isActive) {
    PlayerPresentationSystem().RotateBall();
    BallSquashStretchSystem().UpdateBallStretch();
    BallMotorSystem().RefreshDamping();
    PlatformProgressTrackerSystem().Update();
  } else if (const Ref<IBallShop> shop = IBallShop::Instance(); shop && shop->IsOpen()) {
    PlayerPresentationSystem().RotateBall();
    BallSquashStretchSystem().Reset();
  }
}

void mc::OnLateFrame() {
  if (!levelTransitionSuspended_) PlayerPresentationSystem().LateUpdate();
}
void mc::OnPhysicsStep() {
  if (levelTransitionSuspended_) return;
  BallMotorSystem().PhysicsStep();
  PowerUps().PhysicsStep();
}
void mc::OnContactBegin(const Contact& contact) {
  if (!levelTransitionSuspended_) PlayerCollisionHandlerSystem().OnContactEnter(contact);
}
void mc::OnContactEnd(const Contact& contact) {
  if (!levelTransitionSuspended_) PlayerCollisionHandlerSystem().OnContactExit(contact);
}
void mc::OnTriggerEnter(Collider& collider) {
  if (!levelTransitionSuspended_) PlayerCollisionHandlerSystem().OnVolumeEnter(collider);
}

void mc::OnEnabled() {
  if (levelTransitionSuspended_) return;
  if (systems_->powerUps) systems_->powerUps->Resume();
  if (systems_->collisions) systems_->collisions->Resume();
}
void mc::OnDisabled() {
  StopFeverParticles();
  if (systems_->powerUps) systems_->powerUps->Suspend();
  if (systems_->squash) systems_->squash->Reset();
}
void mc::OnPause(bool paused) {
  if (paused && !levelTransitionSuspended_) PlayerRunFlowSystem().KeepWhatCounts();
}
void mc::OnDestroyed() {
  if (systems_->presentation) systems_->presentation->Dispose();
  if (systems_->collisions) systems_->collisions->SuspendForLevelTransition();
  if (systems_->flow) systems_->flow->Dispose();
  if (systems_->decals) systems_->decals->RemoveDecals();
}

// ---- the looks of the fever ----

Ref<Particles> mc::UseParticles(Ref<Particles> particles) {
  if (!particles) return nullptr;
  if (!particles->Object().IsActive()) particles->Object().SetActive(true);
  particles->Clear();
  return particles;
}

void mc::InitializeFeverVFX(int variant) {
  if (feverCharging) feverCharging->Clear();
  if (feverFull) feverFull->Clear();
  bool shown = false;
  for (const Ref<GameObject>& trail : feverTrails) {
    if (!trail) continue;
    shown = shown || trail->IsActive();
    trail->SetActive(false);
  }
  const BallFeverVFXVariants::Variant* chosen =
      variant != 0 && feverVFXVariants ? feverVFXVariants->Get(variant) : nullptr;
  UsesOriginalFeverVFX = !chosen;
  if (chosen) {
    feverCharging = UseParticles(chosen->feverCharging);
    feverFull = UseParticles(chosen->feverFull);
    feverTrails.clear();
    for (const Ref<GameObject>& trail : chosen->feverTrails) {
      if (trail) feverTrails.push_back(trail);
    }
  }
  SetActiveAll(feverTrails, shown);
}

void mc::UpdateFeverParticles(bool isCharging, bool isFever) {
  if (isCharging != chargingParticlesPlaying_) {
    chargingParticlesPlaying_ = isCharging;
    if (feverCharging && isCharging) {
      ColourCharging();
      feverCharging->Play();
    } else if (feverCharging) {
      feverCharging->Stop();
    }
  }
  if (isFever == fullParticlesPlaying_) return;
  fullParticlesPlaying_ = isFever;
  if (isFever && feverCharging) feverCharging->Clear();
  if (!feverFull) return;
  if (isFever) {
    feverFull->Play();
  } else {
    feverFull->Stop();
  }
}

void mc::ColourCharging() {
  if (!mcMat) return;
  Color start = mcMat->Color("_SpecColor"), end = mcMat->Color("_MidColor");
  if (mcParticleValuesData) {
    start = mcParticleValuesData->GetChargingStartColor(start);
    end = mcParticleValuesData->GetChargingEndColor(end);
  }
  ParticleStyle style = feverCharging->Style();
  style.colors.clear();
  style.color = start.WithAlpha(1);
  style.endColor = end.WithAlpha(0);
  style.opaque = 0.8f;
  feverCharging->SetStyle(style);
  const std::vector<Ref<Particles>> all = feverCharging->Object().FindAllBelow<Particles>();
  if (all.size() < 2) return;
  style = all[1]->Style();
  style.colors.clear();
  style.color = end.WithAlpha(style.color.a);
  all[1]->SetStyle(style);
}

// ---- level change within the same scene ----

void mc::SuspendForLevelTransition() {
  StopFeverParticles();
  isActive = false;
  levelTransitionSuspended_ = true;
  if (systems_->powerUps) systems_->powerUps->Suspend();
  if (systems_->flow) systems_->flow->SuspendForLevelTransition();
  if (systems_->tracking) systems_->tracking->SuspendForLevelTransition();
  if (systems_->collisions) systems_->collisions->SuspendForLevelTransition();
  StopRoutines();
  StopTweens(this);  // also cancels delayed calls
  for (const Ref<Transform>& part : Object().FindAllBelow<Transform>()) StopTweens(part);
  if (systems_->squash) systems_->squash->Reset();
  if (systems_->presentation) systems_->presentation->SuspendForLevelTransition();
  for (const Ref<Particles>& effect :
       {psSplashOrigin, psSplashVTL, psGlow, psShieldBreak, extraSplash, extraSplashDeath, psBurn, psBurn1}) {
    if (effect) effect->Clear();
  }
  for (const Ref<Sound>& sound : {shieldActivate, shieldBreak}) {
    if (sound) sound->Stop();
  }
  if (systems_->decals) systems_->decals->RemoveDecals();
  currentPlatform = nullptr;

  Body& body = m_rigidbody();
  body.SetVelocity({});
  body.SetSpin({});
  body.SetKinematic(true);
  body.SetDetectsCollisions(false);
}

void mc::ResetForNewLevel() {
  SuspendForLevelTransition();
  RestoreSnapshot();
  ApplyRunConfiguration();

  playerScore.CurrentScore = 0;
  playerScore.BestScore = PlayerPrefsLong::Get(PlayerPrefsKeys::VORTEL_BEST_SCORE, 0);

  PowerUps().ResetForNewLevel();
  BallMotorSystem().ResetForNewLevel();
  PlatformProgressTrackerSystem().ResetForNewLevel();
  PlayerRunFlowSystem().ResetForNewLevel();
  PlayerRunTrackingSystem().ResetForNewLevel();
  const Ref<Camera> view = MainCamera::Instance() ? MainCamera::Instance()->GameplayCamera() : nullptr;
  if (view) contexts_->camera = view;
  if (const Ref<GameManager> game = Expected<GameManager>()) game->currentLevelWon = false;
  BindSkin();
  PlayerPresentationSystem().ResetForNewLevel();
  if (feverBoosterActivation) feverBoosterActivation->SetActive(false);
  if (const auto motion = Get<BallVisualMotion>()) motion->ResetMotion();
  if (const auto drag = Expected<PlayerController>()) drag->ResetForNewLevel();
}

void mc::RestoreSnapshot() {
  Place().SetPosition(initial_->position);
  Place().SetRotation(initial_->rotation);
  Place().SetScale(initial_->scale);
  StartPosition = initial_->position;
  Body& body = m_rigidbody();
  body.SetUsesGravity(initial_->usesGravity);
  body.SetMovesSideways(initial_->movesSideways);
  body.SetDamping(initial_->damping);
  body.SetAngularDamping(initial_->spinDamping);
  for (const auto& [collider, enabled] : initial_->colliders) {
    if (collider) collider->SetEnabled(enabled);
  }
  BallState::operator=(initial_->state);
  isActive = false;  // until ResumeAfterLevelTransition
}

void mc::ResumeAfterLevelTransition() {
  levelTransitionSuspended_ = false;
  isActive = initial_->state.isActive;
  m_rigidbody().SetDetectsCollisions(initial_->detectsCollisions);
  m_rigidbody().SetKinematic(initial_->kinematic);
  if (systems_->collisions) systems_->collisions->ResumeAfterLevelTransition();
  if (systems_->presentation) systems_->presentation->ResumeAfterLevelTransition();
  BallMotorSystem().RefreshDamping();
  if (const auto motion = Get<BallVisualMotion>()) motion->ResetMotion();
  if (const auto drag = Expected<PlayerController>()) drag->ResumeAfterLevelTransition();
}

}  // namespace game
