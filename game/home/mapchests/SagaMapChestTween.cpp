/*
 * Moves a chest with three endless tweens: a stretch, a hop and a rocking turn. The pose at
 * creation is the fixed point that each start and stop returns to, so repeated runs do not shift
 * the chest.
 */
#include "game/home/mapchests/SagaMapChestTween.h"

#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"

namespace game {

void SagaMapChestTween::OnCreated() {
  basePose_ = Pose{Place().LocalPosition(), Place().LocalRotation(), Place().Scale()};
}

void SagaMapChestTween::OnEnabled() {
  start_ = CallAfter(this, Seconds(startDelay), [this] { SetIdlePlaying(true); });
}

void SagaMapChestTween::OnDisabled() {
  start_.Stop();
  ResetToStartValues();  // otherwise the chest would stay in the air until its next hop
}

void SagaMapChestTween::ResetToStartValues() {
  StopTweens(Place());
  // Before OnCreated there is no pose to return to, so the chest stays where it is.
  if (!basePose_) return;
  Place().SetLocalPosition(basePose_->position);
  Place().SetLocalRotation(basePose_->rotation);
  Place().SetScale(basePose_->scale);
}

void SagaMapChestTween::PlayChestIdleTween() {
  // The tweens below are relative; starting them in mid-hop would add the current height to the
  // base pose.
  ResetToStartValues();
  const auto play = [this](const Tween& tween, Ease ease) {
    return tween.Ease(ease).BackAndForth(Tween::Forever).Play(Place());
  };
  // Half of `time` goes up and half goes back, so a hop lasts `time` seconds.
  play(StretchTo(Place(), {-scaleValue / 20, scaleValue, 0}, time * 0.5f).Relative(), Ease::OutBack);
  hop_ = play(Place().MoveTo({0, moveValue, 0}, time * 0.5f).Relative(), Ease::OutQuad);
  const Rotation still = Place().LocalRotation();
  const auto rock = [this, still](double share) {  // around the axes of the world
    const auto part = static_cast<float>(share);
    // Starting from the resting rotation at each step keeps the turns from adding up.
    Place().SetLocalRotation(still);
    Place().SetRotation(Rotation::Euler(10 * part, -40 * part, -10 * part) * Place().Rotation());
  };
  play(Change(0, 1, time, rock), Ease::InOutSine);
}

void SagaMapChestTween::SetIdlePlaying(bool playing) {
  // An awake chest starts without startDelay, and one that already hops is left alone.
  if (playing && IsAwake()) return hop_.IsPlaying() ? void() : PlayChestIdleTween();
  SetEnabled(playing);
  if (!playing) ResetToStartValues();
}

void SagaMapChestTween::PlayOpenCoinFx() {
  if (!openCoinFx) return;
  openCoinFx->Object().SetActive(true);
  openCoinFx->Play();
}

}  // namespace game
