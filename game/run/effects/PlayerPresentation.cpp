#include "game/run/effects/PlayerPresentation.h"

#include "engine/audio/Sound.h"
#include "engine/platform/Clock.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/render/Trail.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/sound/SoundController.h"
#include "game/run/ball/PlayerPowerUpSystem.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/PlayerScoreSystem.h"
#include "game/run/ballskins/BallDresser.h"
#include "game/run/ballskins/SkinVisual.h"
#include "game/run/effects/FeverMaterialAnimationController.h"
#include "game/run/effects/ParticleEffects.h"
#include "game/run/effects/PlayerDecalController.h"
#include "game/run/finish/LevelFinishFeelEvents.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/MainCamera.h"
#include "game/run/tower/colorSchemen.h"

namespace game {
using Profile = PlayerEffectsProfile;
using Effect = Profile::Effect;
using Mode = Profile::OverrideMode;
using Sounds = SagaMapSoundEffectType;

static Ref<GameObject> ObjectOf(Ref<Particles> particles) {
  return particles ? Ref<GameObject>(particles->Object()) : nullptr;
}

PlayerPresentation::PlayerPresentation(IPlayerPresentationContext& ball) : player_(ball), effects_(ball), spin_(ball) {
  feverMaterialAnimation_ = player_.transform().Get<FeverMaterialAnimationController>();
  if (const Ref<Animator> anim = player_.anim()) {
    const Transform& visual = anim->Place();
    initialVisualPose_ = {visual.LocalPosition(), visual.LocalRotation(), visual.Scale()};
  }
  initialTrailActive_ = player_.Trail() && player_.Trail()->IsActive();
  ShowFeverTrails(false);
}
PlayerPresentation::~PlayerPresentation() = default;

// ---- the skin ----

void PlayerPresentation::BindSkin(const SkinData* skin) {
  effects_.DisposeEffects();
  effects_.skinProfile = skin ? skin->meshSkinData.effectsProfile : nullptr;
  BindAnimator();
  player_.PlayerDecalControllerSystem().RemoveDecals();
  Invalidate();

  const Ref<BallDresser> skins = BallDresser::Instance();
  const Ref<GameObject> body = skins ? skins->currentMeshSkin : nullptr;
  if (const Ref<SkinVisual> visual = body ? body->Get<SkinVisual>() : nullptr) {
    visual->SetGameMaterial(player_.GetMCMaterial());
  }
  if (feverMaterialAnimation_) feverMaterialAnimation_->BindSkin(body);
}

// Switches the animator off in its first pose, since it may be in the middle of a movement.
static void SwitchOff(Animator& anim) {
  anim.Rebind();
  anim.SetEnabled(false);
}

void PlayerPresentation::BindAnimator() {
  const Ref<Animator> anim = player_.anim();
  if (!anim) return;
  if (!originalAnimatorCaptured_) {
    originalAnimator_ = anim->States();
    originalAnimatorEnabled_ = suspended_ ? resumeAnimatorEnabled_ : anim->IsEnabled();
    originalAnimatorCaptured_ = true;
  }
  const Profile* deciding = AnimationProfile();
  const bool replaces = deciding && deciding->animationMode == Mode::Replace && deciding->animatorController;
  if (replaces || originalAnimatorReplaced_) {
    anim->Rebind();  // resets everything that the old states have moved; the new states may not move it
    anim->SetStates(replaces ? *deciding->animatorController : originalAnimator_);
  }
  originalAnimatorReplaced_ = replaces;
  const bool enabled = originalAnimatorEnabled_ && !IsAnimationDisabled();
  if (suspended_) resumeAnimatorEnabled_ = enabled;
  if (!enabled || suspended_) return SwitchOff(*anim);
  anim->SetEnabled(true);
}

bool PlayerPresentation::IsAnimationDisabled() const {
  return effects_.Profiles().Is(&Profile::animationMode, Mode::Disabled);
}
const Profile* PlayerPresentation::AnimationProfile() const {
  return effects_.Profiles().Deciding(&Profile::animationMode);
}
const Profile* PlayerPresentation::DecalProfile() const { return effects_.Profiles().Deciding(&Profile::decalMode); }
Ref<Material> PlayerPresentation::MaterialOverride() const {
  const Profile* deciding = effects_.Profiles().Deciding(&Profile::materialMode);
  return deciding && deciding->materialMode == Mode::Replace ? deciding->ballMaterial : nullptr;
}

// ---- sounds ----

void PlayerPresentation::PlaySound(SagaMapSoundEffectType cue, float pitch) {
  constexpr double splashDebounce = 0.15;
  const Ref<SagaMapSoundManager> sounds = SagaMapSoundManager::Instance();
  if (!sounds || !sounds->IsSoundEffectEnabled(cue)) return;
  if (SceneLoader::IsGameplayPrewarming()) return;  // the player does not see this level
  const Profile::SoundOverride* entry = effects_.Profiles().Find(cue);
  if (entry && entry->mode == Mode::Disabled) return;
  if (cue == Sounds::Splash) {
    if (Clock::GameTime() - lastSplashTime_ < splashDebounce) return;
    lastSplashTime_ = Clock::GameTime();
  }
  if (entry && entry->mode == Mode::Replace && !entry->clip.empty()) {
    PlayClip(entry->clip, entry->volume, pitch);
  } else {
    sounds->PlaySoundEffect(cue, pitch);
  }
}

void PlayerPresentation::PlayClip(const std::string& clip, float volume, float pitch) {
  if (!SoundController::IsSoundEnabled()) return;
  if (!skinAudio_) skinAudio_ = player_.transform().Object().AddChild("Skin audio").Add<Sound>();
  skinAudio_->SetPitch(pitch);
  std::erase_if(skinClips_, [](const PlayingSound& old) { return !old.IsPlaying(); });
  skinClips_.push_back(skinAudio_->PlayOnce(clip, volume));
}

void PlayerPresentation::PlayLocalSound(Ref<Sound> fallback, bool activateShield) {
  const Profile::SoundOverride* entry = effects_.Profiles().ShieldSound(activateShield);
  if (entry && entry->mode == Mode::Disabled) return;
  if (entry && entry->mode == Mode::Replace && !entry->clip.empty()) {
    PlayClip(entry->clip, entry->volume, 1);
  } else if (fallback) {
    fallback->Play();
  }
}

void PlayerPresentation::PlayFeverBreakSound() {
  if (Config<SoundsList>().FeverBreakSound) PlaySound(Sounds::FeverBreak, 1);
}

// ---- single effects ----

void PlayerPresentation::PlayFeverBreakShake() {
  if (const Ref<MainCamera> camera = Expected<MainCamera>()) camera->ShakeOnFeverBreak();
}

Ref<GameObject> PlayerPresentation::ResolveSplashObject() {
  return effects_.ResolveEffect(Effect::Splash, ObjectOf(SplashFallback()));
}
Ref<Particles> PlayerPresentation::SplashFallback() const {
  const bool other = Config<VTL_BallAnimation>().VTLSplashEnabled && player_.psSplashVTL();
  return other ? player_.psSplashVTL() : player_.psSplashOrigin();
}
Ref<Particles> PlayerPresentation::ResolveSplash() {
  const Ref<GameObject> splash = ResolveSplashObject();
  return splash ? splash->FindBelow<Particles>() : nullptr;
}
void PlayerPresentation::PlaySplash() {
  SetActive(ResolveSplashObject(), true);
  if (const Ref<Particles> splash = ResolveSplash()) splash->Play();
}

void PlayerPresentation::DoSplashAnim() {
  const Ref<Animator> anim = player_.anim();
  if (!anim || Config<VTL_BallAnimation>().BallSquashAnimationEnabled || IsAnimationDisabled()) return;
  const Profile* deciding = effects_.Profiles().Deciding(&Profile::splashAnimationMode);
  const Mode mode = deciding ? deciding->splashAnimationMode : Mode::Inherit;
  if (mode == Mode::Disabled) return;
  const bool replaces = mode == Mode::Replace && !deciding->splashAnimationState.empty();
  anim->Play(replaces ? deciding->splashAnimationState : "Base Layer.Splash");
}

void PlayerPresentation::PlayShieldBreak() {
  if (const Ref<GameObject> effect = effects_.ResolveEffect(Effect::ShieldBreak, ObjectOf(player_.psShieldBreak()))) {
    SetActive(effect, true);
    PlayAll(*effect);
  }
  PlayLocalSound(player_.shieldBreak(), false);
}

void PlayerPresentation::PlayFeverStartBurst() {
  constexpr float burstSeconds = 3;
  const Profile::EffectOverride* entry = effects_.Profiles().Find(Effect::FeverStart);
  if (!entry || entry->mode != Mode::Replace || !entry->prefab) return;
  const Ref<GameObject> burst = entry->prefab.Copy(effects_.ResolveAnchor(entry->anchor));
  std::erase_if(feverBursts_, [](const Ref<GameObject>& old) { return !old; });
  feverBursts_.push_back(burst);
  burst->Place().SetLocalPosition({});
  burst->Place().SetLocalRotation({});
  PlayAll(*burst);
  burst->DestroyAfter(burstSeconds);
}

// ---- looks that are updated in each frame ----

void PlayerPresentation::RotateBall() {
  if (!IsAnimationDisabled()) spin_.Turn();
}

void PlayerPresentation::LateUpdate() {
  player_.CurrentScore() = PlayerScoreSystem::Total();
  const bool bonusEnd = player_.PlayerRunFlowSystem().isBonusEndStarted(),
             inRun = !bonusEnd && !player_.bonusEndLevel();
  if (bonusEnd) player_.isInBoost() = player_.isInFever() = player_.isInShield() = false;

  const bool original = player_.UsesOriginalFeverVFX();
  const int combo = player_.scoreInRow();
  const int comboStep = Base::levelNumber();
  Looks looks;
  looks.timedFever = player_.isInFever();
  looks.glow =
      (bonusEnd && LevelFinishFeelEvents::Enabled()) || (inRun && (combo > 3 * comboStep || player_.isInBoost()));
  looks.shield = player_.isInShield();
  looks.burn = inRun && (combo > (original ? 2 : 1) * comboStep || player_.isInBoost());
  looks.bonusEnd = bonusEnd;
  looks.fever = !original && inRun && (looks.timedFever || looks.glow || player_.onFever());
  looks.isInBoost = player_.isInBoost();
  looks.boost = player_.PowerUps().currentBoostType;

  const bool charging = !original && looks.burn && !looks.glow;
  player_.UpdateFeverParticles(charging && !looks.fever, looks.fever);
  if (!original && feverMaterialAnimation_) {
    feverMaterialAnimation_->UpdateState(charging && !looks.fever, looks.fever);
  }
  if (presentationValid_ && looks == shown_) return;
  presentationValid_ = true;
  Show(looks, charging);
}

void PlayerPresentation::Show(const Looks& looks, bool isCharging) {
  if (looks.fever != shown_.fever) {
    for (const Ref<GameObject>& trails : player_.feverTrails()) {
      if (!trails) continue;
      for (const Ref<engine::Trail>& trail : trails->FindAllBelow<engine::Trail>()) trail->Clear();
    }
  }
  shown_ = looks;
  ShowFeverTrails(looks.fever);
  effects_.SetEffect(Effect::Trail, player_.Trail(), initialTrailActive_ && !looks.fever);

  const bool original = player_.UsesOriginalFeverVFX();
  if (original) effects_.SetEffect(Effect::TimedFever, player_.psFever(), looks.timedFever);
  if (!original || !looks.timedFever) ShowGlow(looks, isCharging);
  effects_.SetEffect(Effect::Shield, player_.boosterShield(), looks.shield);
  ToggleFeverVisuals(looks.burn);
  const FeverTypes boost = player_.PowerUps().currentBoostType;
  effects_.SetEffect(Effect::Boost, nullptr, player_.isInBoost() && boost == FeverTypes::Default);
  effects_.SetEffect(Effect::GoldBoost, nullptr, player_.isInBoost() && boost == FeverTypes::Gold);
}

void PlayerPresentation::ShowGlow(const Looks& looks, bool isCharging) {
  const Ref<game::colorSchemen> colors = player_.colorSchemen();
  FeverTypes& boost = player_.PowerUps().currentBoostType;
  if (looks.glow) {
    if (colors) colors->GlowOn(looks.bonusEnd ? FeverTypes::Gold : boost);
    if (!feverGlowActive_ && !player_.PlayerRunFlowSystem().hasReachedFinishLine()) PlaySound(Sounds::FeverStart, 1);
    feverGlowActive_ = true;
    return ToggleGlowVisuals(true);
  }
  if (colors) colors->GlowOff();
  feverGlowActive_ = false;
  ToggleGlowVisuals(isCharging);
  boost = FeverTypes::Default;
}

void PlayerPresentation::ToggleGlowVisuals(bool on) {
  const bool original = player_.UsesOriginalFeverVFX();
  const bool begins = on && !glowVisualsActive_;
  const Ref<GameObject> own = player_.selectedGlow();
  const Ref<GameObject> glow = effects_.ResolveEffect(Effect::FeverGlow, original ? own : nullptr);
  if (previousGlow_ != glow) SetActive(previousGlow_, false);
  previousGlow_ = glow;
  if (glow != own) SetActive(own, false);
  glowVisualsActive_ = on;
  SetActive(glow, on);

  if (begins && glow) {
    for (const Ref<engine::Trail>& trail : glow->FindAllBelow<engine::Trail>()) trail->Clear();
    if (!original) PlayAll(*glow);
  }
  if (original && effects_.Profiles().Find(Effect::Trail)) effects_.SetEffect(Effect::Trail, player_.Trail(), !on);
}

void PlayerPresentation::ToggleFeverVisuals(bool on) {
  const Ref<GameObject> first = ObjectOf(player_.psBurn()), second = ObjectOf(player_.psBurn1());
  if (player_.UsesOriginalFeverVFX()) {
    effects_.SetEffect(Effect::Burn, first, on);
    effects_.SetEffect(Effect::BurnSecondary, second, on);
    return;
  }
  effects_.SetEffect(Effect::Burn, nullptr, on);
  effects_.SetEffect(Effect::BurnSecondary, nullptr, on);
  SetActive(first, false);
  SetActive(second, false);
}

void PlayerPresentation::ShowFeverTrails(bool on) {
  for (const Ref<GameObject>& trail : player_.feverTrails()) SetActive(trail, on);
}

// ---- level change within the same scene ----

void PlayerPresentation::SuspendForLevelTransition() {
  if (feverMaterialAnimation_) feverMaterialAnimation_->ResetColors();
  if (const Ref<Animator> anim = player_.anim()) {
    if (!suspended_) resumeAnimatorEnabled_ = anim->IsEnabled();
    SwitchOff(*anim);
  }
  suspended_ = true;
  for (const Ref<GameObject>& burst : feverBursts_) {
    if (!burst) continue;
    burst->SetActive(false);
    burst->Destroy();
  }
  feverBursts_.clear();
  const GameObject& ball = player_.transform().Object();
  for (const Ref<Particles>& particles : ball.FindAllBelow<Particles>()) particles->Clear();
  for (const Ref<engine::Trail>& trail : ball.FindAllBelow<engine::Trail>()) trail->Clear();
  for (const Ref<Sound>& sound : ball.FindAllBelow<Sound>()) sound->Stop();
  for (PlayingSound& clip : skinClips_) clip.Stop();
}

void PlayerPresentation::ResetForNewLevel() {
  SuspendForLevelTransition();
  previousGlow_ = nullptr;
  glowVisualsActive_ = feverGlowActive_ = presentationValid_ = false;
  spin_.Reset();
  if (const Ref<Animator> anim = player_.anim()) {
    anim->Place().SetLocalPosition(initialVisualPose_.position);
    anim->Place().SetLocalRotation(initialVisualPose_.rotation);
    anim->Place().SetScale(initialVisualPose_.scale);
  }
  effects_.SetEffect(Effect::TimedFever, player_.psFever(), false);
  effects_.SetEffect(Effect::FeverGlow, player_.selectedGlow(), false);
  effects_.SetEffect(Effect::Shield, player_.boosterShield(), false);
  ToggleFeverVisuals(false);
  effects_.SetEffect(Effect::Boost, nullptr, false);
  effects_.SetEffect(Effect::GoldBoost, nullptr, false);
  effects_.SetEffect(Effect::Trail, player_.Trail(), initialTrailActive_);
  ShowFeverTrails(false);
  SuspendForLevelTransition();
}

void PlayerPresentation::ResumeAfterLevelTransition() {
  const Ref<Animator> anim = player_.anim();
  if (anim && suspended_) anim->SetEnabled(resumeAnimatorEnabled_);
  suspended_ = false;
  const Ref<GameObject> trail = effects_.ResolveEffect(Effect::Trail, player_.Trail());
  if (trail) PlayLoops(*trail);
}

void PlayerPresentation::Dispose() {
  SuspendForLevelTransition();
  effects_.DisposeEffects();
  if (skinAudio_) skinAudio_->Object().Destroy();
}

}  // namespace game
