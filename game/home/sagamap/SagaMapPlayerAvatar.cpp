/*
 * Bounces the ball on the map, carries it from level to level and dresses it in the worn skin. The
 * sequence in motion_ is the current movement: RiseAndFall plays one bounce, and its last step
 * starts the next. MoveAlong and MoveToNewSelected first cancel that through LeaveFor, then end in
 * HopTo, which returns to the bounce. Travel moves the avatar's own transform while height and
 * stretch belong to ballVisual, so both can be animated together.
 */
#include "game/home/sagamap/SagaMapPlayerAvatar.h"

#include <utility>

#include "base/Log.h"
#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Motion.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/Config.h"
#include "game/home/sagamap/SagaMapCameraController.h"
#include "game/home/sagamap/SagaMapLevelObject.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/ballskins/SkinVisual.h"
#include "game/run/flow/SceneLoader.h"

namespace game {
constexpr float beat = 0.4f;  // seconds up, or down
constexpr float height = 1.5f;

void SagaMapPlayerAvatar::OnCreated() {
  const auto flow = SceneLoader::Instance();
  if (useBallSkins) {
    if (allSkins.empty()) LoadSkinsDatas();
    lastSkinId_ = -1;  // an earlier call found no skins
    UpdateSkin();
    if (flow) flow->sagaMapShowed.Add(this, &SagaMapPlayerAvatar::UpdateSkin);
  } else if (fallbackBallSkin) {
    fallbackBallSkin->SetActive(true);
  }
  if (decalOnBounce) {
    UpdateDecalSpriteColor();
    if (flow) flow->sagaMapShowed.Add(this, &SagaMapPlayerAvatar::UpdateDecalSpriteColor);
  } else if (decalSprite) {
    decalSprite->Object().SetActive(false);
  }
  // EnableAnimation returns the ball to this place before it starts a new bounce.
  startPosition_ = ballVisual->LocalPosition();
}

void SagaMapPlayerAvatar::OnStart() {
  // If IsOnWorld holds, the bounce has to be started by EnableAnimation instead.
  if (!IsOnWorld()) BallAnimation();
}

// Updates the skin and restarts the bounce: both may have changed while the map was hidden.
void SagaMapPlayerAvatar::OnEnabled() {
  if (useBallSkins) UpdateSkin();
  // The flag is set by a landing on a hidden map, where the chain of bounces ends. Clearing it
  // here makes the chain restart once only.
  if (std::exchange(rests_, false)) BallAnimation();
}

// ---- the skin ----

void SagaMapPlayerAvatar::LoadSkinsDatas() {
  const auto skins = SkinDatabase::Instance();
  if (skins) allSkins.assign(skins->Skins().begin(), skins->Skins().end());
}

void SagaMapPlayerAvatar::UpdateSkin() {
  const int selected = SkinDatabase::WornId();
  // Both OnEnabled and the event sagaMapShowed lead here, so an unchanged skin must not be built
  // again.
  if (selected == lastSkinId_) return;
  lastSkinId_ = selected;
  const SkinData* const skin = GetSkinData(selected);
  // An unknown skin is replaced by skin 0. If that is missing too, ShowSkin gets null and shows
  // the fallback ball.
  ShowSkin(skin ? skin : GetSkinData(0));
}

const SkinData* SagaMapPlayerAvatar::GetSkinData(int skinId) const {
  const auto found = std::ranges::find(allSkins, skinId, &SkinData::m_ID);
  if (found != allSkins.end()) return *found;
  LogWarning("[SkinManager.GetSkinData] skin {0} not found", skinId);
  return nullptr;
}

void SagaMapPlayerAvatar::ShowSkin(const SkinData* skin) {
  if (currentSkinObject_) currentSkinObject_->Destroy();
  const bool hasMesh = skin && skin->meshSkinData.meshSkinPrefab;
  if (fallbackBallSkin) fallbackBallSkin->SetActive(!hasMesh);
  if (!hasMesh) return;
  const MeshSkinData& look = skin->meshSkinData;
  constexpr float scale = 1.0f / 12;
  const Pose pose{.position = {0, 0.25f, 0}, .scale = {scale, scale, scale}};
  currentSkinObject_ = look.meshSkinPrefab.Copy(ballParent, pose);
  const auto visual = currentSkinObject_->Get<SkinVisual>();
  if (visual && ballMat) visual->SetGameMaterial(ballMat);
  if (IsOnWorld()) AdjustWorldColor();
  // The new shape needs both the configuration and a skin that has one; otherwise the older shape
  // is used. If that is absent as well, the decal is disabled below.
  const bool isNew = Config<NewSplatterVisualsConfig>().IsEnabled && look.MeshSplashSpriteNew;
  const std::optional<int> shape = isNew ? look.MeshSplashSpriteNew : look.meshSplashSprite;
  if (!decalSprite) return;
  decalSprite->SetEnabled(shape.has_value());
  if (shape) decalSprite->overrides.SetNumber("_Shape", static_cast<float>(*shape));
}

// Darkens the ball's colours, which would stand out on the world map.
void SagaMapPlayerAvatar::AdjustWorldColor() {
  if (!currentSkinObject_) return;
  for (const Ref<Renderer>& renderer : currentSkinObject_->FindAllBelow<Renderer>()) {
    const Ref<Material> material = renderer->SharedMaterial();
    if (!material || !material->Has("_Color")) return;
    const Color color = material->Color("_Color");
    const Vec3 off{color.r - worldColor.r, color.g - worldColor.g, color.b - worldColor.b};
    // Colours close to worldColor stay as they are. A difference of 0.05 in each channel has
    // length 0.087 and is skipped; 0.06 in each gives 0.104 and is darkened.
    if (off.Length() < 0.1f) continue;
    // Writes to the renderer's own material, because the one read above is shared. The alpha
    // becomes 1.
    renderer->OwnMaterial().SetColor("_Color", {color.r * 0.75f, color.g * 0.75f, color.b * 0.75f, 1});
  }
}

// ---- moving from level to level ----

bool SagaMapPlayerAvatar::IsOn(const Ref<SagaMapLevelObject>& level) const {
  // The object alone is not enough, since the map reuses it: if it was level 7 when the ball left
  // for it and is level 19 now, the ball is not on it.
  return level && level == targetedLevelObject && level->levelObjectNumber == targetedLevel_;
}

void SagaMapPlayerAvatar::LeaveFor(Ref<SagaMapLevelObject> target) {
  targetedLevelObject = target;
  targetedLevel_ = target->levelObjectNumber;
  // The way ends in a bounce of its own, so OnEnabled must not start another.
  rests_ = false;
  if (decalSprite) {
    // A fade that still runs would overwrite the 0 set next.
    StopTweens(decalSprite);
    SetDecalAlpha(0);
  }
  StopTweens(Place());
  StopTweens(ballVisual);
  // The sequences in motion_ are played with this object as owner, so this call ends a bounce or
  // an earlier way.
  StopTweens(this);
}

void SagaMapPlayerAvatar::MoveAlong(const std::vector<Ref<SagaMapLevelObject>>& way) {
  if (way.empty()) return;
  constexpr float longest = 1, usual = 0.2f;  // seconds for the whole way, and for one hop
  // Three levels would allow 0.33 seconds each, so the usual 0.2 applies; ten levels give 0.1,
  // which makes 0.9 seconds for the nine hops before HopTo.
  const float seconds = std::min(usual, longest / static_cast<float>(way.size()));
  LeaveFor(way.back());
  Sequence hops;
  // Stops one short of the end, because HopTo makes the final hop. A way of one level therefore
  // has no hops here.
  for (std::size_t i = 0; i + 1 < way.size(); ++i) {
    const Vec3 there = way[i]->Place().Position() + movementOffset;
    hops.Then(TweenTo(Place(), &Transform::Position, &Transform::SetPosition, there, seconds).Ease(Ease::Linear));
    hops.With(Sequence()
                  .Then(ballVisual->MoveTo({0, height, 0}, seconds / 2).Ease(Ease::OutQuad))
                  .Then(ballVisual->MoveTo({}, seconds / 2).Ease(Ease::InQuad)));
    // The pitch climbs with each level passed: 1, 1.1, 1.2 and so on.
    hops.Call([this, pitch = 1 + 0.1f * static_cast<float>(i)] {
      if (soundEffectOnBounce) SagaMapSoundManager::Play(SagaMapSoundEffectType::Bounce, pitch);
      if (hapticOnBounce) HapticController::Play(HapticPreset::Light, HapticPreset::None);
    });
  }
  // Uses the position at this moment: the map may scroll on, and reuse the object for another level.
  hops.Call([this, end = way.back()->Place().Position() + movementOffset] { HopTo(end); });
  motion_ = hops.Play(this);
}

void SagaMapPlayerAvatar::MoveToNewSelected(Ref<SagaMapLevelObject> newTarget) {
  if (!newTarget) return;
  LeaveFor(newTarget);
  HopTo(newTarget->Place().Position() + movementOffset);
}

// The ball travels and rises for 0.4 seconds, then drops for 0.4 seconds while its shape recovers.
// The rise goes to the fixed height 1.5 and the fall is 1.5 relative to it, so the ball lands at 0
// even if a cancelled bounce left it in mid-air.
void SagaMapPlayerAvatar::HopTo(Vec3 there) {
  Sequence hop;
  hop.Then(TweenTo(Place(), &Transform::Position, &Transform::SetPosition, there, beat).Ease(Ease::InOutCirc));
  hop.With(ballVisual->MoveTo({0, height, 0}, 0.3f));
  hop.With(StretchTo(*ballVisual, {0.8f, 0.8f, 1.15f}, beat));
  hop.Then(StretchTo(*ballVisual, {1, 1, 1}, beat).Ease(Ease::Linear));
  hop.With(ballVisual->MoveTo({0, -height, 0}, beat).Relative().Ease(Ease::InCirc));
  hop.Call([this] {
    // RiseAndFall refuses to start while motion_ plays, and this step still belongs to that
    // sequence. Without the reset the ball would stay on the ground.
    motion_ = {};
    BallAnimation();
    BounceAction();
  });
  motion_ = hop.Play(this);
}

// ---- the bounce ----

void SagaMapPlayerAvatar::RiseAndFall(float up, std::function<void()> landed) {
  if (motion_.IsPlaying()) return;  // already bounces, or will after its way to a level
  Sequence bounce;
  bounce.Then(ballVisual->MoveTo({0, up, 0}, beat).Relative().Ease(Ease::OutCirc));
  if (isWorldMap) {
    // The fall ends at a fixed height here, not relative to the start: with a rise of 5 the ball
    // goes from 0.5 to 5.5 and back to 0.5.
    bounce.Then(ballVisual->MoveTo({0, 0.5f, 0}, beat).Ease(Ease::InCirc));
  } else {
    bounce.Then(ballVisual->MoveTo({0, -up, 0}, beat).Relative().Ease(Ease::InCirc));
  }
  // Must come before the landing step, which usually calls RiseAndFall again.
  bounce.Call([this] { motion_ = {}; });
  bounce.Call(std::move(landed));
  motion_ = bounce.Play(this);
}

void SagaMapPlayerAvatar::BallAnimation() {
  RiseAndFall(height, [this] {
    // On a hidden map the chain stops here, without effects, and OnEnabled picks it up again.
    rests_ = !Object().IsActiveInScene();
    if (rests_) return;
    BallAnimation();  // before BounceAction, whose subscribers may move the ball
    BounceAction();
  });
}

void SagaMapPlayerAvatar::WorldMapBallAnimation() {
  RiseAndFall(isWorldMap ? 5 : height, [this] {
    WorldMapBounceAction();
    WorldMapBallAnimation();
    // Each landing gives the ball a new random spin about all three axes, which OnFrame applies
    // and slows down.
    const auto spin = [] { return Random::OfDecoration().Between(-0.3f, 0.3f); };
    rotDirection_ = {spin(), spin(), spin()};
  });
}

void SagaMapPlayerAvatar::EnableAnimation(bool visible) {
  StopTweens(this);
  StopTweens(ballVisual);
  // The stopped animation may have left the ball in mid-air, and the next rise is relative to
  // where it starts.
  if (startPosition_) ballVisual->SetLocalPosition(*startPosition_);
  Object().SetActive(visible);
  if (!visible) return;
  UpdateSkin();
  WorldMapBallAnimation();
}

void SagaMapPlayerAvatar::OnFrame() {
  if (!IsOnWorld()) return;
  const float seconds = Clock::SmoothedFrameTime();
  // A spin of 0.3 turns the ball by 240 degrees a second, or 4 degrees in a frame of 1/60 second.
  const Vec3 turn = rotDirection_ * (seconds * 800);
  ballVisual->SetLocalRotation(ballVisual->LocalRotation() * Rotation::Euler(turn.x, turn.y, turn.z));
  // Lets the spin die away: at 60 frames a second about a fifth is left after the 0.8 seconds of a
  // bounce.
  rotDirection_ = Mix(rotDirection_, Vec3(), 2 * seconds);
}

// ---- landing ----

void SagaMapPlayerAvatar::BounceAction() {
  const auto flow = SceneLoader::Instance();
  // While the flow is away, a landing has no effects and subscribers hear nothing of it.
  if (flow && flow->IsAway()) return StopTweens(Place());
  const auto camera = SagaMapCameraController::Instance();
  ShowImpact();
  if (screenShakeOnBounce && camera) camera->DoBounceScreenShake();
  if (plateformOnBounce && flow && flow->currentSelectedLevelObject) flow->currentSelectedLevelObject->BounceShake();
  ShowLanding();
  bounceAction.Raise();
}

// Unlike BounceAction, this shakes neither camera nor level and does not raise bounceAction.
void SagaMapPlayerAvatar::WorldMapBounceAction() {
  if (!Object().IsActiveInScene()) return StopTweens(Place());
  ShowImpact();
  ShowLanding();
}

void SagaMapPlayerAvatar::ShowImpact() {
  if (particlesOnBounce && impactParticleSystem) impactParticleSystem->Play();
}
void SagaMapPlayerAvatar::ShowLanding() {
  if (hapticOnBounce) HapticController::Play(HapticPreset::Light, HapticPreset::None);
  if (decalOnBounce) DecalBounceEffect();
  if (splashOnBounce && splashParticleSystem) splashParticleSystem->Play();
  if (soundEffectOnBounce) SagaMapSoundManager::Play(SagaMapSoundEffectType::Bounce);
  if (useIngameBounceAnimation && ballAnimator) ballAnimator->Play("Base Layer.Splash");
}

// ---- the paint below the ball ----

void SagaMapPlayerAvatar::UpdateDecalSpriteColor() {
  if (!decalSprite || !ballMat) return;
  decalSprite->overrides.SetColor("_Color", ballMat->Color("_MidColor"));
  SetDecalAlpha(0.5f);
}
// Callers must check decalSprite first.
void SagaMapPlayerAvatar::SetDecalAlpha(float alpha) { decalSprite->overrides.SetNumber("_Transparency", alpha); }

void SagaMapPlayerAvatar::DecalBounceEffect() {
  if (!decalSprite) return;
  const auto turn = [](int end) { return static_cast<float>(Random::OfDecoration().Below(end)); };
  Transform& place = decalSprite->Place();
  if (isWorldMap) {
    place.SetLocalRotation(Rotation::Euler(90, turn(350), turn(360)));
  } else if (isWorldHome) {
    // Gives 180 to 199 degrees about the second axis, and any whole angle about the third, so that
    // successive splashes look different.
    place.SetRotation(Rotation::Euler(0, 180 + turn(20), turn(360)));
  } else {
    place.SetRotation(Rotation::Euler(90, turn(350), 0));
  }
  StopTweens(decalSprite);
  // Every landing starts again at half strength and fades to 0 in 0.8 seconds, as long as one rise
  // and fall of 0.4 seconds each.
  SetDecalAlpha(0.5f);
  const auto read = [](Renderer& decal) { return decal.overrides.Number("_Transparency"); };
  const auto write = [](Renderer& decal, float alpha) { decal.overrides.SetNumber("_Transparency", alpha); };
  TweenTo(*decalSprite, read, write, 0.0f, 0.8f).Play(decalSprite);  // continues even if the ball is stopped
}

}  // namespace game
