#include "game/presentation/PlayerPresentation.h"

#include "engine/audio/Sound.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "game/flow/MainCamera.h"
#include "game/meta/saga/SagaMapSoundManager.h"
#include "game/tower/PlayerScoreSystem.h"

namespace game {

PlayerPresentation::PlayerPresentation(IPlayerPresentationContext& ball) : player(ball) {}
PlayerPresentation::~PlayerPresentation() = default;

void PlayerPresentation::BindSkin(const SkinData*) {}
Ref<Material> PlayerPresentation::MaterialOverride() const { return nullptr; }
Ref<Particles> PlayerPresentation::ResolveSplash() const { return player.psSplashOrigin(); }
void PlayerPresentation::PlaySound(SagaMapSoundEffectType cue, float pitch) {
  if (const auto sounds = SagaMapSoundManager::Instance()) sounds->PlaySoundEffect(cue, pitch);
}
void PlayerPresentation::PlayLocalSound(Ref<Sound> fallback, bool) {
  if (fallback) fallback->Play();
}
void PlayerPresentation::PlaySplash() {
  if (const auto splash = ResolveSplash()) splash->Play();
}
void PlayerPresentation::DoSplashAnim() {}
void PlayerPresentation::PlayShieldBreak() { PlayLocalSound(player.shieldBreak(), false); }
void PlayerPresentation::PlayFeverStartBurst() {}
void PlayerPresentation::PlayFeverBreakShake() {
  if (MainCamera::instance) MainCamera::instance->ShakeOnFeverBreak();
}
void PlayerPresentation::PlayFeverBreakSound() { PlaySound(SagaMapSoundEffectType::FeverBreak, 1); }
void PlayerPresentation::ToggleFeverVisuals(bool) {}
void PlayerPresentation::RandomRotationDirection() {}
void PlayerPresentation::RotateBall() {}
void PlayerPresentation::LateUpdate() { player.CurrentScore() = PlayerScoreSystem::Total(); }
void PlayerPresentation::SuspendForLevelTransition() {}
void PlayerPresentation::ResetForNewLevel() {}
void PlayerPresentation::ResumeAfterLevelTransition() {}
void PlayerPresentation::Dispose() {}

}  // namespace game
