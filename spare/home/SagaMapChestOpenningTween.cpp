/*
 * Plays the opening of a chest as one sequence: two hops with stretching, a last leap in which the
 * lid turns and the effects start, and the settling. OnEnabled builds it anew each time, from the
 * resting position kept in rest_. The rays turn in tweens of their own beside the sequence. Most
 * times are multiples of timeFactor; those of the rays are plain seconds.
 */
#include "spare/home/SagaMapChestOpenningTween.h"

#include "engine/render/Particles.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"

namespace game {

void SagaMapChestOpenningTween::OnEnabled() {
  Transform& place = Place();
  // While an opening still plays, the chest may be in mid-air, and its position then must not
  // become the new resting place.
  if (!opening_.IsPlaying()) rest_ = place.LocalPosition();
  StopTweens(this);
  place.SetLocalPosition(rest_);
  const float beat = timeFactor;
  // Relative moves: each rise is paired with an equal fall, so the chest ends where it began.
  const auto move = [&](float y, float seconds) { return place.MoveTo({0, y, 0}, seconds).Relative(); };
  const Vec3 tall{0.9f, 1.3f, 0.9f}, flat{1.2f, 0.8f, 1.2f}, usual{1, 1, 1};
  Sequence steps;
  // Each hop takes six beats, three up and three down; skipAnimation leaves out both.
  for (int hop = 0; hop < 2 && !skipAnimation; ++hop) {
    steps.Then(StretchTo(place, tall, 3 * beat).Ease(Ease::InQuad));
    steps.With(move(yMovementAmplitude, 3 * beat).Ease(Ease::InSine));
    steps.Then(StretchTo(place, flat, 3 * beat).Ease(Ease::OutQuad));
    steps.With(move(-yMovementAmplitude, 3 * beat).Ease(Ease::OutSine));
  }
  if (!skipAnimation) steps.Call([this] { TurnRays(); });
  steps.Then(StretchTo(place, tall, 2 * beat).Ease(Ease::InOutBack));
  steps.With(move(yMovementAmplitude, 2 * beat).Ease(Ease::InSine));
  // The effects start one beat into the leap, at the moment when the hinge below begins to turn
  // after its delay.
  steps.With(Sequence().Pause(beat).Call([this] { OpenLid(); }));
  if (hinge) steps.With(hinge->TurnTo(Rotation::Euler(130, 0, 0), 1.5f * beat).Ease(Ease::OutBack).Delay(beat));
  if (RayContainer) steps.With(RayContainer->ScaleTo(1, 0.25f).Ease(Ease::OutBack).Delay(0.1f));
  steps.Then(StretchTo(place, usual, beat).Ease(Ease::OutBack));
  steps.With(move(-yMovementAmplitude, 3 * beat).Ease(Ease::OutSine));
  if (RayContainer) steps.With(RayContainer->ScaleTo(0.001f, 2).Ease(Ease::InSine));
  steps.Call([this] { onOpenAnimCompleted.Raise(); });
  opening_ = steps.Play(this);
}

void SagaMapChestOpenningTween::TurnRays() {
  const auto turn = [this](Ref<Transform> rays, float degrees) {
    if (!rays) return;
    const Rotation from = rays->LocalRotation();
    const auto show = [rays, from, degrees](double share) {  // ends upright, also after an earlier opening
      const auto part = static_cast<float>(share);
      // Adds the turn while the starting rotation fades: at half the time, 360 of 720 degrees and
      // half of the start remain to be combined.
      rays->SetLocalRotation(Rotation::Euler(0, 0, degrees * part) * from.Part(1 - part));
    };
    Change(0, 1, 10, show).Play(this);
  };
  turn(Rays1, 720);
  // The second set turns the opposite way.
  turn(Rays2, -720);
}

// Only sound, vibration and particles; the sequence itself turns the hinge.
void SagaMapChestOpenningTween::OpenLid() {
  if (hapticOnOpenning) HapticController::Play(HapticPreset::Heavy);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::ChestOpenning);
  if (smokeFX) smokeFX->Play();
  if (coinFX) coinFX->Play();
}

}  // namespace game
