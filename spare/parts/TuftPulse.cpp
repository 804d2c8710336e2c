/*
 * Runs up to three independent repeating sequences for scale, position and rotation. OnEnabled
 * stores the original state, and PutBack stops the motion and returns to it. Position is tweened
 * directly, while scale and rotation are tweened in the Temp fields and copied to the object in
 * each frame.
 */
#include "spare/parts/TuftPulse.h"

#include <algorithm>

#include "engine/scene/Transform.h"

namespace game {

void TuftPulse::OnEnabled() {
  // Must come before the new values are stored, or a half-finished pulse would become the original
  // state. The first time, nothing is stored yet that could be put back.
  if (initialised_) PutBack();  // undoes the changes of the last pulse
  initialised_ = true;
  initialScale_ = Place().Scale();
  initialPosition_ = Place().LocalPosition();
  initialRotation_ = Place().LocalRotation().ToEuler();
  if (scaleEnabled) PulseScale();
  if (moveEnabled) PulsePosition();
  if (rotateEnabled) Wiggle();
}

void TuftPulse::OnDestroyed() {
  if (initialised_) PutBack();  // also if the component was disabled before
}

void TuftPulse::PutBack() {
  StopRoutines();  // routines continue while only this component is disabled
  StopTweens(this);
  StopTweens(Place());  // this also stops the tweens of other code
  Place().SetScale(initialScale_);
  Place().SetLocalPosition(initialPosition_);
  Place().SetLocalRotation(Rotation::Euler(initialRotation_.x, initialRotation_.y, initialRotation_.z));
}

void TuftPulse::OnScaleUpdate() { Place().SetScale({ScaleXTemp, ScaleYTemp, Place().Scale().z}); }
void TuftPulse::OnRotUpdate() {
  const Vec3 now = Place().LocalRotation().ToEuler();
  Place().SetLocalRotation(Rotation::Euler(now.x, now.y, RotTemp));
}

// Calls `show` in each frame of the steps, also during pauses.
static Tween Shown(const Sequence& steps, std::function<void()> show) {
  // The value of this tween is unused; it only lasts as long as the steps and calls `show` while
  // they run.
  const Tween each = Change(0, 1, steps.Duration(), [show = std::move(show)](double) { show(); });
  return Sequence().At(0, steps).At(0, each);
}

void TuftPulse::PulseScale() {
  // The tweens below take these fields as their start values, so they must be set first.
  ScaleXTemp = initialScale_.x;
  ScaleYTemp = initialScale_.y;
  const auto along = [&](float TuftPulse::* scale, float to, float seconds, float other) {
    const auto set = [this, scale](double value) { this->*scale = static_cast<float>(value); };
    // The axis with the shorter duration starts later, by half the difference: with 0.2 and 0.25
    // seconds, x waits 0.025 and y does not wait.
    const float later = std::max(other - seconds, 0.0f) / 2;
    return Change(this->*scale, to, seconds, set).BackAndForth(scaleBeats * 2).Delay(later);
  };
  Sequence pulse;
  pulse.At(0, along(&TuftPulse::ScaleXTemp, targetScaleX, xScaleDuration, yScaleDuration));
  pulse.At(0, along(&TuftPulse::ScaleYTemp, targetScaleY, yScaleDuration, xScaleDuration));
  pulse.Pause(interscaleDelay);
  Shown(pulse, [this] { OnScaleUpdate(); }).Repeat(totalScales).InRealTime().Play(this);
}

void TuftPulse::PulsePosition() {
  Sequence pulse;
  // Each beat is one way out and one way back, so the number of passes is even and every round
  // ends where it began.
  pulse.Then(Place().MoveTo(initialPosition_ + Vec3{xOffset, yOffset, 0}, moveDuration).BackAndForth(moveBeats * 2));
  pulse.Pause(intermoveDelay);
  pulse.Repeat(totalMoves).InRealTime().Play(this);
}

void TuftPulse::Wiggle() {
  const auto turn = [this](float from, float to, Ease ease) {
    const auto set = [this](double angle) { RotTemp = static_cast<float>(angle); };
    // A beat consists of four turns, so it takes rotDuration as a whole; two beats of 0.25 seconds
    // take 0.5.
    return Change(from, to, rotDuration / 4, set).Ease(ease);
  };
  const float rest = RotTemp = initialRotation_.z;
  Sequence wiggle;
  for (int beat = 0; beat < rotBeats; ++beat) {
    wiggle.Then(turn(rest, zRot, Ease::OutSine)).Then(turn(zRot, rest, Ease::InSine));
    wiggle.Then(turn(rest, zRot, Ease::OutSine)).Then(turn(zRot, rest, Ease::InQuad));
  }
  wiggle.Pause(interrotDelay);
  Shown(wiggle, [this] { OnRotUpdate(); }).Repeat(totalRots).InRealTime().Play(this);
}

}  // namespace game
