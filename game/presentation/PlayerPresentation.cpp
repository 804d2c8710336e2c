/*
 * Turns the state of the ball into effects, sounds and animation, letting a profile of the skin
 * replace or disable what the ball has of its own. LateUpdate gathers the state into a Looks value
 * in every frame, and Show applies it only when it differs from the one shown last, or when
 * BindSkin or ResetForNewLevel has marked that one as stale. Single events such as a splash or a
 * breaking shield bypass Looks. Between levels, SuspendForLevelTransition or ResetForNewLevel
 * comes first, then ResumeAfterLevelTransition, without which the animator stays off.
 */
#include "game/presentation/PlayerPresentation.h"

#include "engine/audio/Sound.h"
#include "engine/platform/Clock.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/render/Trail.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/config/BallConfigs.h"
#include "game/config/SoundConfigs.h"
#include "game/flow/MainCamera.h"
#include "game/flow/SceneLoader.h"
#include "game/meta/rewards/skins/SkinManager.h"
#include "game/meta/rewards/skins/SkinVisual.h"
#include "game/presentation/FeverMaterialAnimationController.h"
#include "game/presentation/ParticleEffects.h"
#include "game/presentation/PlayerDecalController.h"
#include "game/presentation/levelend/LevelFinishFeelEvents.h"
#include "game/sound/SagaMapSoundManager.h"
#include "game/sound/SoundController.h"
#include "game/tower/Base.h"
#include "game/tower/ball/PlayerPowerUpSystem.h"
#include "game/tower/ball/PlayerRunFlow.h"
#include "game/tower/ball/PlayerScoreSystem.h"
#include "game/tower/colorSchemen.h"

namespace game {
using Profile = PlayerEffectsProfile;
using Effect = Profile::Effect;
using Mode = Profile::OverrideMode;
using Sounds = SagaMapSoundEffectType;

static Ref<GameObject> ObjectOf(Ref<Particles> particles) {
  return particles ? Ref<GameObject>(particles->Object()) : nullptr;
}

PlayerPresentation::PlayerPresentation(IPlayerPresentationContext& ball) : player(ball), effects(ball), spin(ball) {
  feverMaterialAnimation = player.transform().Get<FeverMaterialAnimationController>();
  if (const Ref<Animator> anim = player.anim()) {
    // The pose and the state of the trail are recorded before any effect can change them, because
    // ResetForNewLevel returns to these values.
    const Transform& visual = anim->Place();
    initialVisualPose = {visual.LocalPosition(), visual.LocalRotation(), visual.Scale()};
  }
  initialTrailActive = player.Trail() && player.Trail()->IsActive();
  ShowFeverTrails(false);
}
PlayerPresentation::~PlayerPresentation() = default;

// ---- the skin ----

void PlayerPresentation::BindSkin(const SkinData* skin) {
  effects.Clear();
  // Must be set before BindAnimator, which asks the profiles for the animation mode.
  effects.profiles.skin = skin ? skin->m_MeshSkinData.effectsProfile : nullptr;
  BindAnimator();
  player.PlayerDecalControllerSystem().RemoveDecals();
  // Makes the next LateUpdate call Show even if the looks are unchanged, so that the effects of
  // the new skin replace those of the old one.
  presentationValid = false;

  const Ref<SkinManager> skins = SkinManager::Instance();
  const Ref<GameObject> body = skins ? skins->m_CurrentMeshSkin : nullptr;
  if (const Ref<SkinVisual> visual = body ? body->Get<SkinVisual>() : nullptr) {
    visual->SetGameMaterial(player.GetMCMaterial());
  }
  if (feverMaterialAnimation) feverMaterialAnimation->BindSkin(body);
}

void PlayerPresentation::BindAnimator() {
  const Ref<Animator> anim = player.anim();
  if (!anim) return;
  // Captured once, before the first replacement. A later capture could take the states of a skin
  // for the original ones.
  if (!originalAnimatorCaptured) {
    originalAnimator = anim->States();
    originalAnimatorEnabled = anim->IsEnabled();
    originalAnimatorCaptured = true;
  }
  const Profile* deciding = effects.profiles.Deciding(&Profile::animationMode);
  const bool replaces = deciding && deciding->animationMode == Mode::Replace && deciding->animatorController;
  if (replaces) {
    anim->SetStates(*deciding->animatorController);
  } else if (originalAnimatorReplaced) {
    anim->SetStates(originalAnimator);
  }
  // Remembers the replacement, so that the next skin without states of its own gets the original
  // ones back. If nothing was replaced, the states are left alone.
  originalAnimatorReplaced = replaces;
  const bool enabled = originalAnimatorEnabled && !IsAnimationDisabled();
  // During a suspension the animator stays off, and the new skin's wish is only stored for
  // ResumeAfterLevelTransition.
  if (suspended) resumeAnimatorEnabled = enabled;
  anim->SetEnabled(enabled && !suspended);
}

bool PlayerPresentation::IsAnimationDisabled() const {
  return effects.profiles.Is(&Profile::animationMode, Mode::Disabled);
}
const Profile* PlayerPresentation::DecalProfile() const { return effects.profiles.Deciding(&Profile::decalMode); }
// Null unless the deciding profile replaces the material and names one.
Ref<Material> PlayerPresentation::MaterialOverride() const {
  const Profile* deciding = effects.profiles.Deciding(&Profile::materialMode);
  return deciding && deciding->materialMode == Mode::Replace ? deciding->ballMaterial : nullptr;
}

// ---- sounds ----

void PlayerPresentation::PlaySound(SagaMapSoundEffectType cue, float pitch) {
  constexpr double splashPause = 0.15;
  const Ref<SagaMapSoundManager> sounds = SagaMapSoundManager::Instance();
  if (!sounds || !sounds->IsSoundEffectEnabled(cue)) return;
  if (SceneLoader::IsGameplayPrewarming()) return;  // nobody sees this level
  const Profile::SoundOverride* entry = effects.profiles.Find(cue);
  // Leaves before the splash time is touched, so a disabled splash does not delay a later one.
  if (entry && entry->mode == Mode::Disabled) return;
  if (cue == Sounds::Splash) {
    // A dropped splash does not move lastSplashTime, so a fast series is thinned out, not
    // silenced: of splashes at 0, 0.1 and 0.2 seconds, the one at 0.1 is dropped and the one at
    // 0.2 is heard.
    if (Clock::GameTime() - lastSplashTime < splashPause) return;
    lastSplashTime = Clock::GameTime();
  }
  // A replacement without a clip falls through to the usual cue.
  if (entry && entry->mode == Mode::Replace && !entry->clip.empty()) {
    PlayClip(entry->clip, entry->volume, pitch);
  } else {
    sounds->PlaySoundEffect(cue, pitch);
  }
}

void PlayerPresentation::PlayClip(const std::string& clip, float volume, float pitch) {
  // Needed here because PlayLocalSound arrives without the checks of PlaySound.
  if (!SoundController::IsSoundEnabled()) return;
  // Created on first use as a child of the ball, so that SuspendForLevelTransition finds and stops
  // it together with the ball's other sounds. Dispose destroys it.
  if (!skinAudio) skinAudio = player.transform().Object().AddChild("Skin audio").Add<Sound>();
  skinAudio->SetPitch(pitch);
  skinAudio->PlayOnce(clip, volume);
}

// The profile has separate entries for activating and breaking the shield. Without a usable entry
// the given sound plays, and null then means silence.
void PlayerPresentation::PlayLocalSound(Ref<Sound> fallback, bool activateShield) {
  const Profile::SoundOverride* entry = effects.profiles.ShieldSound(activateShield);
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

// ---- what happens once ----

void PlayerPresentation::PlayFeverBreakShake() {
  if (const Ref<MainCamera> camera = MainCamera::instance) camera->ShakeOnFeverBreak();
}

Ref<GameObject> PlayerPresentation::ResolveSplashObject() {
  // The second splash needs both the setting and its particles; otherwise the first one is the
  // default. Either way the profile has the last word in Resolve.
  const bool other = Config<VTL_BallAnimation>().VTLSplashEnabled && player.psSplashVTL();
  return effects.Resolve(Effect::Splash, ObjectOf(other ? player.psSplashVTL() : player.psSplashOrigin()));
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
  const Ref<Animator> anim = player.anim();
  if (!anim || Config<VTL_BallAnimation>().BallSquashAnimationEnabled || IsAnimationDisabled()) return;
  const Profile* deciding = effects.profiles.Deciding(&Profile::splashAnimationMode);
  const Mode mode = deciding ? deciding->splashAnimationMode : Mode::Inherit;
  if (mode == Mode::Disabled) return;
  // Replace implies that a profile was found, as the mode is Inherit without one. Inherit, and
  // Replace with an empty state name, both play the standard state.
  const bool replaces = mode == Mode::Replace && !deciding->splashAnimationState.empty();
  anim->Play(replaces ? deciding->splashAnimationState : "Base Layer.Splash");
}

void PlayerPresentation::PlayShieldBreak() {
  if (const Ref<GameObject> effect = effects.Resolve(Effect::ShieldBreak, ObjectOf(player.psShieldBreak()))) {
    SetActive(effect, true);
    PlayAll(*effect);
  }
  PlayLocalSound(player.shieldBreak(), false);
}

void PlayerPresentation::PlayFeverStartBurst() {
  constexpr float burstSeconds = 3;
  const Profile::EffectOverride* entry = effects.profiles.Find(Effect::FeverStart);
  // The burst has no default: it appears only if the profile replaces it with a prefab.
  if (!entry || entry->mode != Mode::Replace || !entry->prefab) return;
  const Ref<GameObject> burst = entry->prefab.Copy(effects.FindAnchor(entry->anchor));
  // Bursts end by themselves after three seconds and leave null references behind. They are
  // removed here to keep the list short; the others stay listed so that a level change can end
  // them early.
  std::erase_if(feverBursts, [](const Ref<GameObject>& old) { return !old; });
  feverBursts.push_back(burst);
  // Puts the copy exactly onto its anchor, whatever position and rotation the prefab was saved
  // with. Its scale is kept.
  burst->Place().SetLocalPosition({});
  burst->Place().SetLocalRotation({});
  PlayAll(*burst);
  burst->DestroyAfter(burstSeconds);
}

// ---- in every frame ----

void PlayerPresentation::RotateBall() {
  // A profile that disables animation stops the spin too, not just the animator.
  if (!IsAnimationDisabled()) spin.Turn();
}

void PlayerPresentation::LateUpdate() {
  player.CurrentScore() = PlayerScoreSystem::Total();
  const bool bonusEnd = player.PlayerRunFlowSystem().isBonusEndStarted;
  // Writes through to the ball itself, so once the bonus end has started, all code that reads
  // these flags sees them as off.
  if (bonusEnd) player.isInBoost() = player.isInFever() = player.isInShield() = false;

  const bool original = player.UsesOriginalFeverVFX();
  const bool inRun = !player.bonusEndLevel() && !bonusEnd;
  const int combo = player.scoreInRow();
  // The combos needed grow with the level. At currentLevel 1 the step is 2: burning starts at a
  // combo of 3, or 5 with the original effects, and the glow at 7. A boost brings both at once
  // during the run.
  const int comboStep = Base::currentLevel() + 1;
  Looks looks;
  looks.timedFever = player.isInFever();
  looks.glow =
      (bonusEnd && LevelFinishFeelEvents::Enabled()) || (inRun && (combo > 3 * comboStep || player.isInBoost()));
  looks.shield = player.isInShield();
  looks.burn = inRun && (combo > (original ? 2 : 1) * comboStep || player.isInBoost());
  looks.bonusEnd = bonusEnd;
  // Stays false with the original effects, which show a timed fever through psFever in Show
  // instead.
  looks.fever = !original && inRun && (looks.timedFever || looks.glow || player.m_OnFever());
  looks.boost = player.PowerUps().currentBoostType;

  // The stage between burning and glowing: without a boost, combos 3 to 6 in the example above.
  // Fever hides it in the two calls below, which run in every frame, even when Show is skipped.
  const bool charging = !original && looks.burn && !looks.glow;
  player.UpdateFeverParticles(charging && !looks.fever, looks.fever);
  if (!original && feverMaterialAnimation) {
    feverMaterialAnimation->UpdateState(charging && !looks.fever, looks.fever);
  }
  if (presentationValid && looks == shown) return;
  presentationValid = true;
  Show(looks, charging);
}

void PlayerPresentation::Show(const Looks& looks, bool isCharging) {
  // Compared before shown is overwritten below. Trails are emptied at each change of fever, so
  // that no streak is drawn from where they were last visible.
  if (looks.fever != shown.fever) {
    for (const Ref<GameObject>& trails : player.feverTrails()) {
      if (!trails) continue;
      for (const Ref<engine::Trail>& trail : trails->FindAllBelow<engine::Trail>()) trail->Clear();
    }
  }
  shown = looks;
  ShowFeverTrails(looks.fever);
  // Comes before ShowGlow, because ToggleGlowVisuals may set the same trail again and must win.
  effects.Set(Effect::Trail, player.Trail(), initialTrailActive && !looks.fever);

  // A timed fever with the original effects skips ShowGlow altogether, so the glow and its flags
  // keep their last state until it ends.
  if (player.UsesOriginalFeverVFX() && looks.timedFever) {
    effects.Set(Effect::TimedFever, player.psFever(), true);
  } else {
    ShowGlow(looks, isCharging);
  }
  effects.Set(Effect::Shield, player.boosterShield(), looks.shield);
  ToggleFeverVisuals(looks.burn);
  // Read again instead of taken from looks, because ShowGlow may just have reset it.
  const FeverTypes boost = player.PowerUps().currentBoostType;
  effects.Set(Effect::Boost, nullptr, player.isInBoost() && boost == FeverTypes::Default);
  effects.Set(Effect::GoldBoost, nullptr, player.isInBoost() && boost == FeverTypes::Gold);
}

void PlayerPresentation::ShowGlow(const Looks& looks, bool isCharging) {
  const Ref<game::colorSchemen> colors = player.colorSchemen();
  FeverTypes& boost = player.PowerUps().currentBoostType;
  if (looks.glow) {
    if (colors) colors->GlowOn(looks.bonusEnd ? FeverTypes::Gold : boost);
    const PlayerRunFlow& flow = player.PlayerRunFlowSystem();
    const bool over = flow.m_HasReachedFinishLine || flow.isLevelFinished || player.winCheck();
    // Only the change from no glow to glow is heard. The flag is set even when the sound is held
    // back after the finish, so it cannot follow late while the glow lasts.
    if (!feverGlowActive && !over) PlaySound(Sounds::FeverStart, 1);
    feverGlowActive = true;
    return ToggleGlowVisuals(true);
  }
  if (colors) colors->GlowOff();
  if (player.UsesOriginalFeverVFX()) effects.Set(Effect::TimedFever, player.psFever(), false);
  feverGlowActive = false;
  // Charging shows the glow object already, but feverGlowActive stays false, so the real start
  // still gets its sound.
  ToggleGlowVisuals(isCharging);
  // This is a reference into the power-up system. As the type is part of Looks, resetting it makes
  // the next LateUpdate call Show once more if it was another type.
  boost = FeverTypes::Default;
}

void PlayerPresentation::ToggleGlowVisuals(bool on) {
  const bool original = player.UsesOriginalFeverVFX();
  // Must be taken before glowVisualsActive changes; it marks the one call in which trails and
  // particles start afresh.
  const bool begins = on && !glowVisualsActive;
  const Ref<GameObject> own = player.selectedGlow();
  // Without the original effects there is no fallback, so only a glow from the profile can appear,
  // and the ball's own is switched off below.
  const Ref<GameObject> glow = effects.Resolve(Effect::FeverGlow, original ? own : nullptr);
  // The resolved object can change between two calls, with the skin or the selected glow. The old
  // one would otherwise stay visible.
  if (previousGlow != glow) SetActive(previousGlow, false);
  previousGlow = glow;
  if (glow != own) SetActive(own, false);
  glowVisualsActive = on;
  SetActive(glow, on);

  if (begins && glow) {
    for (const Ref<engine::Trail>& trail : glow->FindAllBelow<engine::Trail>()) trail->Clear();
    if (!original) PlayAll(*glow);
  }
  // With the original effects, a trail for which the profile has an entry makes way for the glow
  // and returns after it.
  if (original && effects.profiles.Find(Effect::Trail)) effects.Set(Effect::Trail, player.Trail(), !on);
}

void PlayerPresentation::ToggleFeverVisuals(bool on) {
  const Ref<GameObject> first = ObjectOf(player.psBurn()), second = ObjectOf(player.psBurn1());
  if (player.UsesOriginalFeverVFX()) {
    effects.Set(Effect::Burn, first, on);
    effects.Set(Effect::BurnSecondary, second, on);
    return;
  }
  // Here too the ball's own particles are no fallback, and they are switched off in case they were
  // on.
  effects.Set(Effect::Burn, nullptr, on);
  effects.Set(Effect::BurnSecondary, nullptr, on);
  SetActive(first, false);
  SetActive(second, false);
}

void PlayerPresentation::ShowFeverTrails(bool on) {
  for (const Ref<GameObject>& trail : player.feverTrails()) SetActive(trail, on);
}

// ---- from level to level ----

void PlayerPresentation::SuspendForLevelTransition() {
  if (feverMaterialAnimation) feverMaterialAnimation->ResetColors();
  if (const Ref<Animator> anim = player.anim()) {
    // Only the first call records the state. A repeated one, as in ResetForNewLevel, would find
    // the animator already disabled and keep it off after the resume.
    if (!suspended) resumeAnimatorEnabled = anim->IsEnabled();
    anim->SetEnabled(false);
  }
  suspended = true;
  for (const Ref<GameObject>& burst : feverBursts) {
    if (!burst) continue;
    burst->SetActive(false);
    burst->Destroy();
  }
  feverBursts.clear();
  const GameObject& ball = player.transform().Object();
  for (const Ref<Particles>& particles : ball.FindAllBelow<Particles>()) particles->Clear();
  for (const Ref<engine::Trail>& trail : ball.FindAllBelow<engine::Trail>()) trail->Clear();
  for (const Ref<Sound>& sound : ball.FindAllBelow<Sound>()) sound->Stop();
}

void PlayerPresentation::ResetForNewLevel() {
  SuspendForLevelTransition();
  previousGlow = nullptr;
  // With presentationValid false, the first LateUpdate of the level applies everything, whatever
  // was shown before.
  glowVisualsActive = feverGlowActive = presentationValid = false;
  spin.Reset();
  if (const Ref<Animator> anim = player.anim()) {
    anim->Rebind();
    anim->Place().SetLocalPosition(initialVisualPose.position);
    anim->Place().SetLocalRotation(initialVisualPose.rotation);
    anim->Place().SetScale(initialVisualPose.scale);
  }
  effects.Set(Effect::TimedFever, player.psFever(), false);
  effects.Set(Effect::FeverGlow, player.selectedGlow(), false);
  effects.Set(Effect::Shield, player.boosterShield(), false);
  ToggleFeverVisuals(false);
  effects.Set(Effect::Boost, nullptr, false);
  effects.Set(Effect::GoldBoost, nullptr, false);
  effects.Set(Effect::Trail, player.Trail(), initialTrailActive);
  ShowFeverTrails(false);
  // Suspends again because the steps above move the ball's visual and switch its trail, which may
  // leave new particles or trail points behind. The recorded animator state survives this second
  // call.
  SuspendForLevelTransition();
}

void PlayerPresentation::ResumeAfterLevelTransition() {
  suspended = false;
  if (const Ref<Animator> anim = player.anim()) anim->SetEnabled(resumeAnimatorEnabled);
  // Suspending cleared the particles of the trail, so its loops are started again here.
  const Ref<GameObject> trail = effects.Resolve(Effect::Trail, player.Trail());
  if (trail) PlayLoops(*trail);
}

void PlayerPresentation::Dispose() {
  // Comes first, as it still needs the ball's objects to stop the sounds and end the bursts.
  SuspendForLevelTransition();
  effects.Clear();
  if (skinAudio) skinAudio->Object().Destroy();
}

}  // namespace game
