/*
 * Runs a burst of icons as a small particle system. Trigger prepares the particles, and OnFrame
 * lets them join, steps each through exploding, waiting and collecting, and counts those that
 * land. The indices from activeStartIndex_ up to activeCount_ are the icons in flight, and only
 * these are stepped and painted. Each landing restarts the pulse of the target, and the end of the
 * last pulse completes the burst.
 */
#include "spare/parts/TuftCurrencyExplosion.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "base/Log.h"
#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"

namespace game {

void TuftCurrencyExplosion::SetSprite(const std::string& name) {
  sprite_ = Sprite::Named(name);
  Repaint();
}

// ---- start and end ----

void TuftCurrencyExplosion::Trigger(int amount, Ref<Rect> from, Ref<Rect> to) {
  source = from;
  target = to;
  Trigger(amount);
}
void TuftCurrencyExplosion::Trigger(int amount, Ref<Rect> targetTransform) { Trigger(amount, source, targetTransform); }
void TuftCurrencyExplosion::TriggerFrom(int amount, Ref<Rect> from) { Trigger(amount, from, target); }

void TuftCurrencyExplosion::Trigger(int amount) {
  // Clears the indices and counters of the former burst. A pulse in progress goes on.
  Stop();
  if (!source || !target) {
    LogWarning("{}: no coins fly, since the source or the target is missing", LogName());
    return;
  }
  // Both positions are taken once, so icons fly to where the target was now, even if it moves
  // later.
  sourceLocalPosition_ = Area().FromCanvas(source->Center());
  targetLocalPosition_ = Area().FromCanvas(target->Center());
  count_ = static_cast<std::size_t>(std::max(amount, 0));
  if (particles_.size() < count_) particles_.resize(count_);
  for (std::size_t i = 0; i < count_; ++i) {
    // Members not named here return to their defaults, so a reused particle starts again in
    // Exploding with a duration of 0.
    particles_[i] = {.Point = sourceLocalPosition_, .ExplodeDestination = RandomDestination()};
  }
  // With an interval of 0.01 and frames of 0.016 seconds, the first icon joins in the second
  // frame, and then one joins in each frame.
  explodeIntervalTimer_ = explodeInterval;
  emit_ = true;
}

void TuftCurrencyExplosion::Stop() {
  emit_ = false;
  activeStartIndex_ = activeCount_ = 0;
  landed_ = 0;
  Repaint();
}

// The burst continues when the object is shown again, but the target returns to its size now.
void TuftCurrencyExplosion::OnDisabled() {
  // Makes the next Pulse the last one. It can still complete the burst if all icons have landed.
  scaleTimer_ = targetScaleDuration;
  if (doScale_ && swollen_) swollen_->Place().SetScale(1);
}

void TuftCurrencyExplosion::BeginPulse() {
  // A new target may take over during a pulse. The former one would otherwise stay enlarged.
  if (swollen_ != target) EndPulse();
  swollen_ = target;
  doScale_ = true;
  scaleTimer_ = 0;
}
void TuftCurrencyExplosion::EndPulse() {
  if (std::exchange(doScale_, false) && swollen_) swollen_->Place().SetScale(1);
}

Vec2 TuftCurrencyExplosion::RandomDestination() const {
  Random& random = Random::OfDecoration();
  const float distance = random.Between(explodeDistanceRange.x, explodeDistanceRange.y);
  const float angle = random.Between(explodeAngleRange.x, explodeAngleRange.y) * std::numbers::pi_v<float> / 180;
  // Sine gives x and cosine y, so that 0 degrees points up and 90 degrees to the right.
  return sourceLocalPosition_ + Vec2{std::sin(angle), std::cos(angle)} * distance;
}

// ---- flight ----

// Clamped to 0 to 1.
static float Share(Ease ease, float time) { return std::clamp(Evaluate(ease, time, 0), 0.0f, 1.0f); }

void TuftCurrencyExplosion::OnFrame() {
  const float seconds = Clock::FrameTime();
  if (emit_) {
    Join(seconds);
    for (std::size_t i = activeStartIndex_; i < activeCount_; ++i) {
      if (Step(i, seconds)) ++landed_;
    }
    // Moved only after the loop, which starts from this index.
    activeStartIndex_ += static_cast<std::size_t>(landed_);  // icons land in order
    if (landed_ > 0) BeginPulse();
    Repaint();
    while (landed_ > 0) {  // a subscriber may stop, restart or disable the burst
      // Counted down before the event. If a subscriber calls Stop or Trigger, the counter becomes
      // 0 and the loop ends; counting down afterwards would make it -1.
      --landed_;
      ObjectComplete.Raise();
    }
  }
  if (doScale_ && IsAwake()) Pulse(seconds);
}

// Adds at most one icon in each frame.
void TuftCurrencyExplosion::Join(float seconds) {
  // Without an interval, all icons appear at once.
  if (explodeInterval <= 0) activeCount_ = count_;
  if (activeCount_ == count_) return;
  if (explodeIntervalTimer_ <= 0) {
    explodeIntervalTimer_ = explodeInterval;
    ++activeCount_;
  }
  explodeIntervalTimer_ -= seconds;
}

bool TuftCurrencyExplosion::Step(std::size_t index, float seconds) {
  using enum ParticleState;
  CurrencyParticle& particle = particles_[index];
  const auto enter = [&](ParticleState state) {
    particle.State = state;
    particle.Duration = 0;
  };
  const auto fly = [&](Vec2 from, Vec2 to, Ease ease, float share) {
    particle.Point = from + (to - from) * Share(ease, share);
    particle.Duration += seconds;
  };
  switch (particle.State) {
    case Exploding:
      if (particle.Duration < explodeDuration) {
        const float share = particle.Duration / explodeDuration;
        particle.Alpha = std::clamp(alphaCurve.At(share), 0.0f, 1.0f);
        fly(sourceLocalPosition_, particle.ExplodeDestination, explodeEaseType, share);
        return false;
      }
      // Paint skips icons with an alpha of 0, so this one stays invisible until it lands.
      particle.Alpha = 0;
      particle.CollectPoint = particle.Point;
      // Spaces out the landings: with an interval of 0.1, the icon at index 3 waits 0.3 seconds.
      particle.CollectDuration = collectInterval * static_cast<float>(index);
      enter(Waiting);
      return false;
    case Waiting:
      if (particle.Duration < particle.CollectDuration) {
        particle.Duration += seconds;
      } else {
        enter(Collecting);
      }
      return false;
    case Collecting:
      if (particle.Duration >= collectDuration) return true;
      fly(particle.CollectPoint, targetLocalPosition_, collectEaseType, particle.Duration / collectDuration);
      return false;
  }
  return false;
}

// Continues after the burst was stopped, so that the target returns to its size.
void TuftCurrencyExplosion::Pulse(float seconds) {
  const bool isOver = scaleTimer_ >= targetScaleDuration;
  const float share = isOver ? 1 : Share(targetScaleEase, scaleTimer_ / targetScaleDuration);
  // Starts at the full size and shrinks. By default, after 0.05 of 0.1 seconds the eased share is
  // 0.25 and the scale 1.15.
  if (swollen_) swollen_->Place().SetScale(std::lerp(targetScale, 1.0f, share));
  scaleTimer_ += seconds;
  if (!isOver) return;
  doScale_ = false;
  // A landing sets the timer back to 0, so this point is reached with all icons landed only after
  // the last pulse. A burst of 0 icons does not raise the event.
  if (!emit_ || count_ == 0 || activeStartIndex_ != count_) return;
  // Cleared before the event, so that a subscriber can trigger a new burst without having it
  // switched off here.
  emit_ = false;
  ExplosionComplete.Raise(*this);
}

void TuftCurrencyExplosion::Paint(Brush& brush, Vec2) {
  const Vec2 half = {size, size};
  for (std::size_t i = activeStartIndex_; i < activeCount_; ++i) {
    const CurrencyParticle& particle = particles_[i];
    if (particle.Alpha <= 0) continue;
    const Vec2 from = particle.Point - half, to = particle.Point + half;
    const base::Color color = color_.WithAlpha(particle.Alpha);
    if (sprite_) {
      brush.Picture(from, to, *sprite_, {.color = color, .tints = true});
    } else {
      brush.Box(from, to, {.top = color, .bottom = color});
    }
  }
}

}  // namespace game
