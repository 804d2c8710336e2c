#include "game/meta/saga/map/SagaMapChestTween.h"

#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"

namespace game {

void SagaMapChestTween::OnCreated() { basePose_ = {Place().LocalPosition(), Place().LocalRotation(), Place().Scale()}; }

void SagaMapChestTween::OnEnabled() {
  start_ = CallAfter(this, Seconds(startDelay), [this] { PlayChestIdleTween(); });
}

void SagaMapChestTween::OnDisabled() {
  start_.Stop();
  StopTweens(Place());
}

void SagaMapChestTween::ResetToStartValues() {
  StopTweens(Place());
  Place().SetLocalPosition(basePose_.position);
  Place().SetLocalRotation(basePose_.rotation);
  Place().SetScale(basePose_.scale);
}

void SagaMapChestTween::PlayChestIdleTween() {
  ResetToStartValues();
  const auto play = [this](const Tween& tween, Ease ease) {
    tween.Relative().Ease(ease).BackAndForth(Tween::Forever).Play(this);
  };
  play(StretchTo(Place(), {-scaleValue / 20, scaleValue, 0}, time * 0.5f), Ease::OutBack);
  play(Place().MoveTo({0, moveValue, 0}, time * 0.5f), Ease::OutQuad);
  play(Place().TurnTo(Rotation::Euler(10, -40, -10), time), Ease::InOutSine);
}

void SagaMapChestTween::SetIdlePlaying(bool playing) {
  if (playing && IsAwake()) return PlayChestIdleTween();
  SetEnabled(playing);
  if (!playing) ResetToStartValues();
}

void SagaMapChestTween::PlayOpenCoinFx() {
  if (!openCoinFx) return;
  openCoinFx->Object().SetActive(true);
  openCoinFx->Play();
}

}  // namespace game
